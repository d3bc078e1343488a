using Engine.Animation;
using Engine.Resources;
using Engine.Scene;
using static Thornveil.PlayerSurfaceController;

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
            (view.Gender, view.Hairstyle, view.HairColor, view.EyeColor) =
                (GenderType.F, HairstyleType.F_4, HairColorType.Golden, EyeColorType.Blue);
            Wear(view, "", "PF_KitsuneRobe", "PF_KitsuneClogs", "PF_GoldPickaxe");
        }),
        ("frog", view =>
        {
            (view.Gender, view.Hairstyle, view.HairColor) = (GenderType.F, HairstyleType.F_2, HairColorType.Red);
            Wear(view, "PF_FrogHat", "PF_FrogCoat", "PF_FrogShoes", "PF_RubyStaff");
        }),
    ];

    static readonly (string Name, Action<PlayerSurfaceController> Do)[] Doings =
    [
        ("walks", view => view.LoopAnimation = AnimationType.Walk),
        ("runs left", view => (view.LoopAnimation, view.Facing) = (AnimationType.Run, -1)),
        ("digs", view => Dig(view, new(2, -1))),
        ("digs up", view => Dig(view, new(1, 4))),
        ("swings", view => view.SetHandle(ArmAction.none, ArmAction.attack)),
        ("eats", view => view.Consume(ConfigManager.Instance.ConsumableDataMap.Values.First().Id)),
    ];

    static readonly (string Name, Action<PlayerSurfaceController> Do)[] States =
    [
        ("hit", view => Tween.After(Moment - 0.05f, view.IndicateInjure)),
        ("burns", view => view.BurnAmount = 1),
        ("freezes", view => view.FreezeAmount = 1),
        ("stone", view => view.PetrifyAmount = 1),
        ("poisoned", view => view.Poisoned = true),
        ("dissolves", view => view.Disove = 0.5f),
        ("bag full", view => view.ShowItemFullDialog()),
        ("cannot dig", view => view.ShowCantDigDialog()),
    ];

    public IEnumerable<Page> All =>
    [
        new("views/player", ShowPlayers) { Seconds = Moment },
        new("views/player-states", ShowStates) { Seconds = Moment },
        new("views/furniture", root => ShowTiles(root, new(3.2f, 3.2f), tile => tile.Type != TileTypeConst.Tree)) { Seconds = 1 },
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
        MainManager.Init();
        var tiles = ConfigManager.Instance.TileDataMap.Values.Where(tile => tile.HaveGameObject && belongs(tile)).ToList();
        var shelf = new Shelf(root, tiles.Count, room);
        foreach (var tile in tiles)
        {
            var view = Assets.Load<SceneObject>(TileViewTemplates.Folder + TileViewTemplates.NameOf(tile.Type, tile.State))!
                .Instantiate(shelf.Next(tile.Name));
            view.LocalPosition = -view.Children[0].LocalPosition;
            view.Get<SurfaceBase>()!.Init([], 0);
        }
    }

    static PlayerSurfaceController Player(SceneObject place) =>
        Assets.Load<SceneObject>(UnitFigureTemplates.Folder + "PF_Player")!.Instantiate(place).Get<PlayerSurfaceController>()!;

    static void Wear(PlayerSurfaceController view, string hat, string cloth, string shoes, string weapon)
    {
        (view.Hat, view.Cloth, view.Shoes, view.Weapon) = (Piece(hat), Piece(cloth), Piece(shoes), Piece(weapon));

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
