using Thornveil.Network;

namespace Thornveil.Tests;

public static class RoomReports
{
    /// <summary>Listens to the reports of one kind.</summary>
    public static void On<TReport>(this NetGameManager room, Action<TReport> listener) where TReport : RoomReport =>
        room.Reported += report =>
        {
            if (report is TReport wanted) listener(wanted);
        };
}
