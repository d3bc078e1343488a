using Engine.Entities;
using Engine.Interface;
using Engine.Physics;
using Engine.Scene;
using Thornveil.Network;
using ThornveilPlayerComponent;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using static Thornveil.PlayerSurfaceController;

namespace Thornveil.Tests.Tiles;

public sealed class InteractionTests : GameFixture
{
    const int Sign = 40000, BarnDoor = 210003, Bed = 170000, Toilet = 200011, Frame = 220001, Plate = 220005,
        StoneOfRecall = 200016;
    const int EarthStone = 240001, EarthDust = 40000050, Apple = 70000000;

    public InteractionTests() => EnterEmptyWorld();

    static TileManager Tiles => TileManager.Instance;
    static ItemProxy Bag => ItemProxy.Instance;

    public override void Dispose()
    {
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.Idle);
        base.Dispose();
    }

    [Fact]
    public void ADoorOpensAndTurnsWithoutForgettingTheOther()
    {
        var door = Build(BarnDoor);
        Tiles.ChangeShape(door.Entity);
        Tiles.Interactive(door.Above.Entity);
        Assert.Equal([ConfigManager.Instance.GetAudioDataByAudioId(15).AudioUrl], Sounds());
        Frames(2);
        Assert.Equal(192, door.Shape);

        Tiles.Interactive(door.Entity);
        Assert.Equal([ConfigManager.Instance.GetAudioDataByAudioId(14).AudioUrl], Sounds());
        Frames(2);
        Assert.Equal(128, door.Shape);

        IEnumerable<SoundList> Sounds() =>
            Entities.Query().All<Sound3DCreateEvent>().ToList().Select(sound => Entities.Get<Sound3DCreateEvent>(sound).audioUrl);
    }

    [Fact]
    public void ALampIsSwitchedAloneAndForTheRoom()
    {
        var lamp = Build(TileWorld.Torch);
        Tiles.Interactive(lamp.Entity);
        Assert.Equal([0], lamp.ExtraData);

        var reports = Host();
        Tiles.Interactive(lamp.Entity);
        Assert.Equal([1], lamp.ExtraData);
        Assert.Equal([1], Assert.IsType<TileReport.ExtraData>(Assert.Single(reports)).Bytes);
    }

    [Fact]
    public void AChestShowsItsUseForAsLongAsItsPanelSays()
    {
        var (chest, view) = (Build(TileWorld.Cabinet), new SceneObject("chest").Add<Lid>());
        Tiles.AddTileGoAtTileIndex(chest.Index, view.Object);
        Tiles.AddTileInteractiveStartComponent(chest.I, chest.J);
        Frames(3);
        Tiles.AddTileInteractiveEndComponent(chest.I + 1, chest.J + 1);
        Frames(3);
        Assert.Equal([true, false], view.Shown);
    }

    [Fact]
    public void ASignIsWrittenReadAndRewritten()
    {
        var sign = Build(Sign);
        foreach (string refused in new[] { "  ", "a*b" })
        {
            Tiles.Interactive(sign.Entity);
            Answer<PanelInputDialog>(refused);
            Assert.Empty(sign.ExtraData);
        }

        Tiles.Interactive(sign.Entity);
        Answer<PanelInputDialog>(" 你好 ");
        Assert.Equal("你好", new TileSignExtraData(sign.ExtraData).message);

        Tiles.Interactive(sign.Entity);
        Answer<PanelAlert>();
        Answer<PanelInputDialog>("再见");
        Assert.Equal("再见", new TileSignExtraData(sign.ExtraData).message);
    }

    [Fact]
    public void ALateAnswerDoesNotReachTheTileThatCameInstead()
    {
        var sign = Build(Sign);
        Tiles.Interactive(sign.Entity);
        Build(TileWorld.Chest);
        Answer<PanelInputDialog>("你好");
        Assert.Empty(sign.ExtraData);

        var picker = new TileSingleContainerInteractiveEvent(Build(Frame));
        Bag.PickItem(Apple, 2);
        Build(TileWorld.Chest);
        picker.OnClickCallAlertBack(Apple);
        Assert.Equal((2, 0), (Bag.GetItemCount(Apple), sign.ExtraData.Length));
    }

    [Fact]
    public void APlateTakesOneOfWhatItAcceptsAndThePlayerHasAndDropsItAgain()
    {
        var plate = Build(Plate);
        var (picker, reports) = (new TileSingleContainerInteractiveEvent(plate), Host());
        Bag.PickItem(TileWorld.Brick, 5);
        picker.OnClickCallAlertBack(TileWorld.Brick);
        picker.OnClickCallAlertBack(Apple);
        Assert.Empty(plate.ExtraData);

        Bag.PickItem(Apple, 5);
        picker.OnClickCallAlertBack(Apple);
        picker.OnClickCallAlertBack(Apple);
        Assert.Equal((4, 5, 1), (Bag.GetItemCount(Apple), Bag.GetItemCount(TileWorld.Brick), reports.Count));

        picker.OnClickCallAlertBack(0);
        Frames(5);
        Assert.Equal(0, new TileSingleContainerEventData(plate.ExtraData).itemId);
        var pile = Entities.Get<ItemUnitComponent>(Assert.Single(Entities.Query().All<ItemUnitComponent>().ToList()));
        Assert.Equal((Apple, 1), (pile.itemId, pile.count));
    }

    [Fact]
    public void RuneStonesTeachEachSpellOnceThenGiveDustAndFallAsleepWhole()
    {
        for (int reading = 0; reading < 30; reading++)
        {
            var stone = Build(EarthStone);
            int before = Bag.GetItemCount(EarthDust), known = MagicProxy.Instance.itemMagicModelList.Count;
            Tiles.Interactive(stone.Above.Entity);
            Tiles.Interactive(stone.Entity);
            var (dust, spells) = (Bag.GetItemCount(EarthDust) - before, MagicProxy.Instance.itemMagicModelList.Count - known);
            Assert.True((dust, spells) is (0, 1) or (>= 3 and <= 5, 0));

            Frames(2);
            Tiles.RepairCrossTileLinksAround(stone.I, stone.J);
            Assert.True(CrossTileLinks.IsWhole(stone) && stone.State == TileStateConst.Rune_Stone_Earth);
        }
        Assert.Equal(4, MagicProxy.Instance.itemMagicModelList.Count);

        for (int slot = 0; slot < ItemProxy.CAPACITY; slot++) Bag.SetItemWithOutCheck(slot, ItemProxy.CreateItem(Apple, 1));
        var unread = Build(EarthStone);
        Tiles.Interactive(unread.Entity);
        Assert.False(unread.IsChanging);
    }

    [Theory]
    [InlineData(Bed, 0, 1.335f, 0.688f, AnimationType.Interaction_Bed)]
    [InlineData(Bed, 128, 0.665f, 0.688f, AnimationType.Interaction_Bed)]
    [InlineData(Toilet, 128, 0.37f, 0.662f, AnimationType.Interaction_Toilet)]
    [InlineData(200000, 128, 0.515f, 0.595f, AnimationType.Interaction_Chair)]
    public void FurnitureHoldsThePlayerUntilTheyGetUp(int tileId, byte shape, float x, float y, AnimationType pose)
    {
        var (furniture, player) = (Build(tileId), Player());
        furniture.Add(new TileShapeComponent(shape));
        Tiles.Reset();
        Tiles.Interactive(furniture.Entity);

        Assert.True(Vector2.Distance(furniture.Corner + new Vector2(x, y), Entities.Get<Position>(player).XY) < 0.001f);
        Assert.Equal((pose, shape != 0),
            (Entities.Get<PlayerSpineComponent>(player).loopAnima, Entities.Get<PlayerSpineComponent>(player).faceLeft));
        Frames(3);
        Assert.Equal(tileId == Bed, TileBedInteractiveEvent.HasBedHpRegenBuff(Entities, player));

        Tiles.AddTileInteractiveEndComponent(furniture.I, furniture.J);
        Frames(3);
        AssertIsUp(player);
    }

    [Fact]
    public void WhoeverLiesInABedThatIsDugGetsUp()
    {
        var (bed, player) = (Build(Bed), Player());
        Tiles.Interactive(bed.Entity);
        Tiles.DigTile(bed.I, bed.J);
        Frames(6);
        AssertIsUp(player);
    }

    [Fact]
    public void TheStoneOfRecallMovesTheSpawnPoint()
    {
        var stone = Build(StoneOfRecall);
        Tiles.Interactive(stone.Entity);
        Assert.Equal(stone.Corner, WorldCtrl.Instance.GetLocalPlayerBirthPos());
    }

    static Cell Build(int tileId)
    {
        Tiles.PlaceTile(0, 10, tileId, force: true, playAudio: false);
        Frames(8);
        Assert.Equal(tileId, Tiles.Grid[0, 10].TileId);
        return Tiles.Grid[0, 10];
    }

    static Entity Player()
    {
        WorldCtrl.Instance.ResetSpawnPoints(0, 14);
        UnitManager.Instance!.InitLocalPlayer();
        FramesUntil(() => !UnitManager.Instance.GetLocalPlayer().IsNone);
        Frames(3);
        return UnitManager.Instance.GetLocalPlayer();
    }

    static List<TileReport> Host()
    {
        List<TileReport> reports = [];
        ThornveilNetworkSession.Instance.SetSessionState(SessionState.InRoom, isHost: true);
        NetGameBootstrap.NotifyWorldPlayReady();
        NetGameManager.Instance!.TileReported += reports.Add;
        return reports;
    }

    /// <summary>Waits for the dialog, writes the text if there is one, and presses its right button.</summary>
    static void Answer<TDialog>(string? text = null) where TDialog : ViewBase
    {
        TDialog? Dialog() => Facade.Instance.ViewCore.GetActiveView<TDialog>();
        FramesUntil(() => Dialog()?.state == VState.appeared);
        var dialog = Dialog()!;
        dialog.skin.GetInChildren<InputField>()?.Text = text;
        dialog.OnClickEvent(dialog.skin.FindDeep("[CLK]BtnRight")!);
        FramesUntil(() => dialog.state >= VState.disappeared);
        Frames(3);
    }

    void AssertIsUp(Entity player)
    {
        Assert.False(Entities.Has<InteractivingComponent>(player) || TileBedInteractiveEvent.HasBedHpRegenBuff(Entities, player));
        Assert.Equal(ConfigManager.Instance.PlayerData.Gravity, Entities.Get<GravityFactor>(player).Value);
        Assert.Equal(GameLayers.PLAYER_LAYER, Entities.Get<Position>(player).Value.Z);
    }

    sealed class Lid : Behaviour, ITileView
    {
        public List<bool> Shown { get; } = [];

        public void ShowInUse(bool isInUse) => Shown.Add(isInUse);
    }
}
