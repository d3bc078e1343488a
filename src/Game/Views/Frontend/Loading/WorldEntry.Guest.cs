using System.Collections;
using Engine.Time;
using Thornveil.Network;

namespace Thornveil;

// A guest's grid is empty at first, and the host's world arrives in it piece by piece.
public sealed partial class WorldEntry
{
    public const float HostTimeoutSeconds = 180;

    /// <summary>The shares of the bar for the empty grid and for the host's world.</summary>
    const float ClientLocalWeight = 0.16f, ClientNetworkSyncWeight = 0.6f;

    public bool IsGuest { get; } = MultiplayerWorldEnterHelper.CurrentMapBootstrapMode == OnlineMapBootstrapMode.ClientLoad;

    IEnumerator ReceiveWorldFromHost()
    {
        double start = Clock.Real;
        while (NetGameManager.Instance is { HasWorld: false } room && NetGameManager.IsInOnlineRoom())
        {
            Progress = ClientLocalWeight + room.WorldInitProgress * ClientNetworkSyncWeight;
            if (Clock.Real - start > HostTimeoutSeconds)
            {
                GiveUp("加入房间超时，请重试", $"联机客户端等待世界初始化超时（{HostTimeoutSeconds:F0}s），WorldInitDone={room.WorldInitDone} "
                    + $"WorldInitProgress={room.WorldInitProgress:F2} "
                    + $"LocalUnitId={room.LocalUnitId} HasLocalSpawnPoint={room.LocalSpawnWorldPosition is not null}；"
                    + "取消进入地图并退房，避免卡在半初始化世界");
                yield break;
            }
            yield return null;
        }

        if (NetGameManager.Instance is not { HasWorld: true })
            GiveUp("世界同步失败，请重试", "联机客户端 WorldInit 未完成，中止进入 SceneMain");
    }

    static void GiveUp(string tip, string error)
    {
        TipsManager.GetInstance().AddTips(tip, TipsManager.TipsType.Warning);
        Debug.LogError($"[PanelLoading] {error}");
        NetGameBootstrap.ReturnToLobby();
    }
}
