using Thornveil.Network;

namespace Thornveil;

/// <summary>How somebody else's room is put to the player, even where its host has left something out.</summary>
static class RoomWords
{
    public static string ShownName(this RoomSummary room) => room.RoomName == "" ? room.RoomId : room.RoomName;

    public static string ShownDescription(this RoomSummary room) => room.Desc == "" ? "暂无介绍" : room.Desc;

    public static string ShownLevel(this RoomSummary room) => room.LevelId == "" ? "-" : room.LevelId;
}
