using Engine.Animation;
using Engine.Hosting;
using Engine.Interface;
using Engine.Scene;
using ThornveilWorldSystem;
using Vesk.Utils;
using static Thornveil.PlayerFigure;

namespace Thornveil.Gallery;

/// <summary>The views that the game makes of its figures and pictures: players, furniture, plants.</summary>
sealed class SurfacePages : IPages
{
    /// <summary>A blow lands about now.</summary>
    const float Moment = 0.25f;

    static readonly (string Name, Action<PlayerSurfaceController> Dress)[] Outfits =
    [
        ("new", _ => { }),
        ("iron", view => Wear(view, "PF_IronHelmet", "PF_IronArmor", "PF_IronBoots", "PF_IronSword")),
        ("golden tails", view =>
        {
            view.Gender = GenderType.F;
            view.Hairstyle = HairstyleType.F_4;
            view.HairColor = HairColorType.Golden;
            view.EyeColor = EyeColorType.Blue;
            Wear(view, "", "PF_KitsuneRobe", "PF_KitsuneClogs", "PF_GoldPickaxe");
        }),
        ("frog", view =>
        {
            view.Gender = GenderType.F;
            view.Hairstyle = HairstyleType.F_2;
            view.HairColor = HairColorType.Red;
            Wear(view, "PF_FrogHat", "PF_FrogCoat", "PF_FrogShoes", "PF_RubyStaff");
        }),
    ];

    static readonly (string Name, Action<PlayerSurfaceController> Do)[] Doings =
    [
        ("walks", view => view.LoopAnimation = AnimationType.Walk),
        ("runs left", view =>
        {
            view.LoopAnimation = AnimationType.Run;
            view.Facing = -1;
        }),
        ("digs", view => Dig(view, new(2, -1))),
        ("digs up", view => Dig(view, new(1, 4))),
        ("swings", view => view.SetHandle(ArmAction.none, ArmAction.attack)),
        ("eats", view => view.Consume(ConfigManager.Instance.ConsumableDataMap.Values.First().Id)),
    ];

    static readonly (string Name, Action<PlayerSurfaceController> Do)[] States =
    [
        ("hit", view =>
        {
            Tween.After(Moment - 0.05f, view.IndicateInjure);
            ResFacade.Instantiate("UI/damageText", view.Object)!.Box().AnchoredPosition = new(0.3f, 2.4f);
        }),
        ("burns", view => view.BurnAmount = 1),
        ("freezes", view => view.FreezeAmount = 1),
        ("stone", view => view.PetrifyAmount = 1),
        ("poisoned", view => view.Poisoned = true),
        ("dissolves", view => view.Disove = 0.5f),
        ("bag full", view => view.ShowItemFullDialog()),
        ("cannot dig", view => view.ShowCantDigDialog()),
    ];

    static readonly (int TileId, AnimationType Pose, string? Item)[] Uses =
    [
        (200002, AnimationType.Interaction_Chair, null),
        (200009, AnimationType.Interaction_Sofa, null),
        (200021, AnimationType.Interaction_SingleSofa, null),
        (200011, AnimationType.Interaction_Toilet, null),
        (170000, AnimationType.Interaction_Bed, null),
        (200005, AnimationType.Interaction_Sofa, null),
        (50000, default, null), (50003, default, null), (80000, default, null), (90000, default, null), (190015, default, null),
        (220001, default, "apple"), (220003, default, "iron-armor"), (220004, default, "gold-sword"), (220005, default, "bread"),
    ];

    public IEnumerable<Page> All =>
    [
        new("views/player", ShowPlayers) { Seconds = Moment },
        new("views/player-states", ShowStates) { Seconds = Moment },
        new("views/furniture", root => ShowTiles(root, new(3.2f, 3.2f), tile => tile.Type != TileTypeConst.Tree)) { Seconds = 1 },
        new("views/furniture-in-use", ShowUses) { Seconds = 1 },
        new("views/plants", root => ShowTiles(root, new(4, 6), tile => tile.Type == TileTypeConst.Tree)),
    ];

    static void ShowPlayers(SceneObject root)
    {
        MainManager.Init();
        var shelf = new Shelf(root, Outfits.Length * Doings.Length, new(2.7f, 2.2f));
        foreach (var outfit in Outfits)
            foreach (var doing in Doings)
            {
                var view = Player(shelf.Next($"{outfit.Name} {doing.Name}"));
                outfit.Dress(view);
                doing.Do(view);
            }
    }

    static void ShowStates(SceneObject root)
    {
        MainManager.Init();
        var shelf = new Shelf(root, States.Length, new(3.2f, 3.4f));
        foreach (var state in States) state.Do(Player(shelf.Next(state.Name)));
    }

    static void ShowTiles(SceneObject root, Vector2 room, Func<TileData, bool> belongs)
    {
        StartWithClock();
        var tiles = ConfigManager.Instance.TileDataMap.Values.Where(tile => tile.HaveGameObject && belongs(tile)).ToList();
        var shelf = new Shelf(root, tiles.Count, room);
        foreach (var tile in tiles) Furnish(shelf.Next(tile.Name), tile, []);
    }

    static void ShowUses(SceneObject root)
    {
        StartWithClock();
        var shelf = new Shelf(root, Uses.Length, new(3, 2.6f));
        foreach (var (tileId, pose, icon) in Uses)
        {
            var tile = ConfigManager.Instance.GetTileDataByTileId(tileId);
            int itemId = ConfigManager.Instance.ItemDataMap.Values.FirstOrDefault(item => item.Icon == icon)?.Id ?? 0;
            var place = shelf.Next(tile.Name);
            Furnish(place, tile, new TileSingleContainerEventData { itemId = itemId, itemNum = 1 }.InCode()).ShowInUse(true);
            if (pose == AnimationType.None) continue;
            var player = Player(place);
            player.LoopAnimation = pose;
            player.IsInteracting = true;
        }
    }

    /// <summary>Furnaces and calendars ask for the time. The managers need no more than the tables, so they come first.</summary>
    static void StartWithClock()
    {
        MainManager.Init();
        App.CreateDefaultWorld([typeof(WorldTimeSystem)]);
    }

    static SurfaceBase Furnish(SceneObject place, TileData tile, byte[] extraData)
    {
        var view = ResFacade.Instantiate(TileViewTemplates.Folder + TileViewTemplates.NameOf(tile.Type, tile.State), place)!;
        view.LocalPosition = new Vector3(0, 0, GameLayers.TILE_BACK_LAYER) - view.Children[0].LocalPosition;
        var surface = view.Get<SurfaceBase>()!;
        surface.Init(extraData, 0);
        return surface;
    }

    static PlayerSurfaceController Player(SceneObject place) =>
        ResFacade.Instantiate(UnitFigureTemplates.Folder + "PF_Player", place)!.Get<PlayerSurfaceController>()!;

    static void Wear(PlayerSurfaceController view, string hat, string cloth, string shoes, string weapon)
    {
        view.Hat = Piece(hat);
        view.Cloth = Piece(cloth);
        view.Shoes = Piece(shoes);
        view.Weapon = Piece(weapon);

        static EquipmentData Piece(string template) =>
            template == ""
                ? Table<EquipmentData>.None
                : ConfigManager.Instance.EquipmentDataMap.Values.First(row => row.PrefabUrl == template);
    }

    static void Dig(PlayerSurfaceController view, Vector2 ahead)
    {
        view.SetHandle(ArmAction.none, ArmAction.dig);
        view.Target = view.Object.ToWorld(ahead);
    }
}
