using Engine.Interface;
using Engine.Scene;
using Thornveil.Network;
using Vesk.Framework;

namespace Thornveil.Scenarios;

static class RoomWaits
{
    public static ThornveilNetworkSession Session => ThornveilNetworkSession.Instance;

    public static void GoOnline(this ScenarioPlayer player)
    {
        if (Session.State == SessionState.Idle)
        {
            var role = QuickStart.ChooseCharacter(withKit: player.UsesKit);
            Session.RememberSelectedRole(role.id, role.characterName ?? "", (int)role.genderType);
            Facade.Instance.ViewCore.HideAllPanelViews();
            LockstepSocket.Install();
            ThornveilNetPortalTestHelper.Ensure().BeginFromPortal();
        }
        player.Until(() => Session.State != SessionState.Connecting, "the relay did not answer");
    }

    public static string TakePassword(this Words words) => words.TryTake("password") ? words.Text() : "";
}

sealed class GoOnlineStep() : Step("go online", "from the title, with the last character or a new one; wait for the outcome")
{
    public override void Play(Words words, ScenarioPlayer player) => player.GoOnline();
}

sealed class HostStep() : Step("host WORLD [seed N] [players N] [password DIGITS]",
    "from the title, open a world as a room of the same name, and wait until it can be played; with a seed, a new one")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        player.GoOnline();
        string world = words.Text();
        if (words.TryTake("seed") && !new MapInfo(world, (uint)words.Int(), level: 1).TryCreate())
            throw new StepFailure("the world could not be written");
        var result = MultiplayerWorldEnterHelper.Host(new()
        {
            HostMapName = world,
            RoomName = world,
            MaxCount = words.TryTake("players") ? words.Int() : Wire.MaxPlayersInRoom,
            Password = words.TakePassword(),
        });
        if (result != HostingResult.Loading) throw new StepFailure($"it was refused: {result}");

        player.UntilPlaying();
        player.Until(() => !RoomWaits.Session.HasPendingHostRoomCreation, "the room was not published");
        if (!RoomWaits.Session.IsHost) throw new StepFailure("the room was refused");
    }
}

sealed class JoinStep() : Step("join ROOM [password DIGITS] [in vain]",
    "from the title, and wait for the relay's answer; \"enter world\" then waits for the host's world")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        player.GoOnline();
        string name = words.Text();
        var list = RoomWaits.Session.RoomList;
        list.RequestRoomList();
        player.Until(() => list.RoomList.Any(room => room.RoomName == name), "no such room is listed");

        bool? hasJoined = null;
        string roomId = list.RoomList.First(room => room.RoomName == name).RoomId;
        MultiplayerWorldEnterHelper.Join(roomId, words.TakePassword(), outcome => hasJoined = outcome);
        player.Until(() => hasJoined is not null, "the relay did not answer");
        if (hasJoined == words.TryTake("in", "vain"))
            throw new StepFailure(hasJoined == true ? "he was let in" : "he was refused");
    }
}

sealed class SendStep() : Step("send HEX ...", "a message that only other versions send: to the host, or as the host to the room")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        byte[] payload = Convert.FromHexString(string.Concat(words.Rest()));
        if (RoomWaits.Session.IsHost) RoomWaits.Session.Relay.SendToRoom(payload);
        else RoomWaits.Session.Relay.SendToHost(payload);
    }
}

sealed class RoomReadings : IReadings
{
    static ThornveilNetworkSession Session => RoomWaits.Session;

    public IEnumerable<Reading> All =>
    [
        new("session", "idle, connecting, inLobby or inRoom", _ => Session.State),
        new("net-role", "alone, hosting or joined", _ => Session.Role),
        new("rooms", "how many the lobby lists", _ => Session.RoomList.RoomList.Count),
        new("room-layer", "the game layer of a room has started", _ => NetGameManager.Instance is not null),
        new("room-paused", "the room stands still", _ => NetGameBootstrap.IsRoomSimulationPaused),
        new("trouble", "selfReconnect, hostOfflineReconnect, hostExited, hostSaving or none", _ => Session.Trouble.Current),
        new("told-count ID SLOT", "on the host: how many that guest has said he holds there", words =>
            NetGameBootstrap.Room!.OwnerOf((uint)words.Int())!.Backpack[words.Int()].Count),
        new("says TEXT", "whether any label that is shown holds this text", words => Says(words.Text())),
    ];

    static bool Says(string text) => SceneTree.Roots.SelectMany(root => root.Walk())
        .Any(node => node.ActiveInHierarchy && node.Get<Label>()?.Text.Contains(text) == true);
}
