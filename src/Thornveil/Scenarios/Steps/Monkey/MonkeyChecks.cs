using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Engine.Time;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using Vesk.Framework;

namespace Thornveil.Scenarios;

/// <summary>What must be true whatever the monkey has done.</summary>
static class MonkeyChecks
{
    const int FramesToCalmDown = 30, MaxEscapes = 6, MaxFramesDown = 400;

    /// <summary>Panels that are in nobody's way.</summary>
    public static readonly string[] Bystanders =
    [
        nameof(PanelMainTex), nameof(PanelTips), nameof(PanelTipsBlur), nameof(PanelItemInfo), nameof(RenderFeatureCtrl),
        nameof(PanelAchievementToast), nameof(PanelEncyclopediaToast),
    ];

    public static void NothingIsAstray()
    {
        bool areSettingsOpen = Facade.Instance.ViewCore.GetActiveView<PanelGameSettings>() is { state: VState.appeared };
        Require(!areSettingsOpen || GameplayPause.IsActive, "the game runs on behind the settings");

        // In a new world his birth takes two frames.
        if (Actors.Find("player").IsNone) return;
        var feet = MonkeyGround.Feet;
        var grid = TileManager.Instance.Grid;
        Require(feet.X > 0 && feet.X < grid.Width && feet.Y >= 0 && feet.Y <= grid.Height, $"he is outside the world, at {feet}");
        Require(float.IsFinite(Camera.Main!.WorldToScreen(feet).Length()), "the camera is nowhere");
        foreach (var item in ItemProxy.Instance.Items)
            if (item.ItemId != 0 && !item.ItemData.IsMagic && (item.ItemCount < 1 || item.ItemCount > item.ItemData.StackMax))
                throw new StepFailure($"a slot holds {item.ItemCount} of {item.ItemId}");

        var vitals = Actors.Entities.Get<PlayerInfomationComponent>(Actors.Find("player"));
        if (vitals is not { hp: >= 0, mp: >= 0 }) Fail($"he has {vitals}");
        foreach (var unit in UnitManager.Instance.Units.Values)
            if (!float.IsFinite(Actors.Entities.GetOrDefault<Position>(unit).XY.Length()))
                Fail($"a unit of kind {Actors.Entities.UnitIndex(unit)} is nowhere");
    }

    public static void EscapeFromPanels(ScenarioPlayer player)
    {
        player.Frames(FramesToCalmDown);
        for (int escape = 0; escape < MaxEscapes && (OpenPanels().Any() || TextInput.IsActive); escape++)
        {
            player.Hold(GameAction.Settings, frames: 1);
            player.Frames(FramesToCalmDown);
        }
        Require(App.WantsToQuit || !OpenPanels().Any(), $"Esc does not close {string.Join(", ", OpenPanels())}");
    }

    /// <summary>With his hands off, nothing goes on by itself, and the keys answer.</summary>
    public static void HeCanPlayOn(ScenarioPlayer player)
    {
        Require(Clock.Scale == 1 && !InputManager.IsGameplayInputLocked && !TextInput.IsActive, "the game stays locked");
        Require(World.Default!.GetSystem<SimulationGroup>().Enabled, "the world stands still");
        Require(!Actors.Find("player").IsNone, "there is no player");

        var hub = InputManager.Instance!;
        Require(hub is { AttackPointerDown: false, ItemPointerDown: false, PointedAt: null }, "a button stays down");
        Require(new[] { hub.MoveVector, hub.AttackVector, hub.ItemVector, hub.TileVector }.All(stick => stick == Vector2.Zero),
            "a stick stays pushed");
        Require(!World.Default!.GetSystem<ItemHandleSystem>().Preview.IsShown, "the ghost stays");

        var hud = Facade.Instance.ViewCore.GetActiveView<SceneMain>()!;
        bool wasOpen = hud.InventoryIsOpen;
        player.Hold(GameAction.Bag, frames: 1);
        Require(hud.InventoryIsOpen != wasOpen, "the bag does not answer its key");

        Require(player.FramesUntil(Lacks<UnitDieComponent>, MaxFramesDown), "he stays dead");
        Require(player.HoldUntil(GameAction.Up, Lacks<InteractivingComponent>, MaxFramesDown), "he cannot get up");

        static bool Lacks<T>() where T : struct, IComponent => !Actors.Entities.Has<T>(Actors.Find("player"));
    }

    /// <summary>How many of each item he carries and wears.</summary>
    public static Dictionary<int, int> Belongings()
    {
        var character = World.Default!.GetSystem<PlayerDataSystem>().PlayerModel!;
        return ItemProxy.Instance.Items.Concat(Enum.GetValues<EquipmentIndex>().Select(place => character[place]))
            .OfType<ItemModel>().Where(item => !item.IsEmpty)
            .AggregateBy(item => item.ItemId, 0, (sum, item) => sum + item.ItemCount).ToDictionary();
    }

    public static void MustBeTheSame(Dictionary<int, int> owned, Dictionary<int, int> now)
    {
        foreach (int id in owned.Keys.Union(now.Keys))
        {
            var had = owned.GetValueOrDefault(id);
            var has = now.GetValueOrDefault(id);
            Require(has == had, $"he has {has} of {id}, but had {had}");
        }
    }

    public static IEnumerable<string> OpenPanels() => Facade.Instance.ViewCore.GetPanelViews_Active()
        .Select(view => view.attri.name).Where(name => !Bystanders.Contains(name));

    static void Require(bool isSo, string failure)
    {
        if (!isSo) Fail(failure);
    }

    public static void Fail(string failure) => throw new StepFailure($"in frame {Clock.Frame} {failure}");
}
