using Thornveil.Platform.Channels;
using ThornveilWorldSystem;

namespace Thornveil.Platform;

/// <summary>
/// Gives a new character his id: on this device, or from the game's server for the channels that have accounts there.
/// </summary>
public static class RoleRegistration
{
    const int Refused = 0, Accepted = 1;

    static bool IsLocal => AppData.channelUidChecked == ""
        || AppData.channel is LocalPlatformChannel.Tag or TapTapPlatformChannel.Tag or HykbPlatformChannel.Tag;

    /// <summary>Calls back once his record is on the disk; otherwise the player is told why it is not.</summary>
    public static void Create(RoleInfomation role, Action<RoleInfo> onCreated)
    {
        if (IsLocal)
        {
            Debug.Log($"渠道本地创建角色: channel={AppData.channel}");

            // The list goes by id, and ids that were drawn in the same second are in no order.
            long id = Math.Max(ThornveilSaveSystem.GetCharactorId(), (RoleInfo.ReadAll().LastOrDefault()?.id ?? 0) + 1);
            if (TryWrite(id)) Debug.Log($"本地创建角色成功: {role.characterName}");
        }
        else WebReply.Ask($"{AppData.gmUrl.TrimEnd('/')}/register.php", [("act", AppData.channelUidChecked)]).Then(OnReply);

        void OnReply(WebReply reply)
        {
            long? status = reply.Number("status");
            if (status == Accepted && reply.Number("game_uid") is > 0 and long givenId) TryWrite(givenId);
            else if (status == Refused) Warn(reply["msg"]);
            else if (status is not (null or Accepted)) Warn($"status = {status}, {reply.Text}");
            else
            {
                Debug.LogWarning("[CreateRole] register.php 请求失败");
                Warn("创建角色失败，请检查网络后重试");
            }
        }

        bool TryWrite(long id)
        {
            // An id that is given twice must not cost the first character his record.
            bool isTaken = ArchiveFolder.HoldsSave(ArchiveFolder.OfRole($"{id}"));
            bool isWritten = !isTaken && ThornveilSaveSystem.SavePlayerSav(role with { id = id });
            if (isWritten) onCreated(RoleInfo.Read(id));
            else Warn("创建角色失败，无法写入存档");
            return isWritten;
        }
    }

    static void Warn(string text) => TipsManager.GetInstance().AddTips(text, TipsManager.TipsType.Warning);
}
