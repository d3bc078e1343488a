using Engine.Entities;
using Thornveil.Network;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>A new character with an empty bag, standing on a floor of stone.</summary>
public abstract class PlayerInWorld : GameFixture
{
    protected const int FireBall = 60000000;

    protected PlayerInWorld()
    {
        EnterEmptyWorld();
        for (int column = 0; column < 64; column++) TileManager.Instance.Grid[9, column].Write(2, 0);
        Data.InitLocalPlayerData(new RoleInfomation { characterName = "阿青" }.AsNewborn());
        UnitManager.Instance.ResetForMapEditorPreview(new(32.5f, 10));
        FramesUntil(() => !Player.IsNone);
        Frames(3);
    }

    protected PlayerDataSystem Data => World.GetSystem<PlayerDataSystem>();

    /// <summary>The settings are opened and closed.</summary>
    protected static void Pause()
    {
        NetGameBootstrap.NotifyWorldPlayReady();
        GameplayPause.PauseForSoloMenu();
        Frames(40);
        GameplayPause.ResumeFromSoloMenu();
    }

    /// <summary>The piles that have been thrown and are about to be born.</summary>
    protected static List<ItemUnitComponent> Thrown =>
        UnitManager.Instance.PendingRecords.ConvertAll(record => ItemBlob.TryRead(record.info, out var pile) ? pile : default);

    protected static void FillBag(int fromSlot = 0)
    {
        for (int slot = fromSlot; slot < ItemProxy.CAPACITY; slot++) Bag.SetItem(slot, ItemProxy.CreateItem(Stone, 250));
    }
}
