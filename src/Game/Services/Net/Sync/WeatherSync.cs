using ThornveilWorldSystem;

namespace Thornveil.Network;

/// <summary>The host's storms and their thunder, even for one who joins in the middle of them.</summary>
public sealed class WeatherSync : RoomSubject
{
    protected internal override void Begin()
    {
        OnReport<WeatherReport.State>(now => Room.SendToRoom(Describe(now.Weather, now.PlayWorldTime)));
        OnReport<WeatherReport.Thunder>(next =>
            Room.SendToRoom(new H2R_WeatherThunder(WeatherNetworkCodec.EncodeThunder(next.Event))));

        FromHost<H2R_WeatherState>(told =>
        {
            if (WeatherNetworkCodec.TryDecodeState(told.Payload, out var state, out float hostTime, out string? error))
                WeatherReplicaSystem.ApplyRemoteState(state, hostTime);
            else Log.WarningOnce("[NetGameManager] WeatherState 解码失败: " + error);
        });
        FromHost<H2R_WeatherThunder>(told =>
        {
            if (WeatherNetworkCodec.TryDecodeThunder(told.Payload, out var thunder, out string? error))
                WeatherReplicaSystem.EnqueueRemoteThunder(thunder);
            else Log.WarningOnce("[NetGameManager] WeatherThunder 解码失败: " + error);
        });
    }

    protected internal override void OnResync() => WeatherReplicaSystem.ForgetCounts();

    protected internal override void OnGuestReady(Guest guest) =>
        Room.SendTo(guest, Describe(WeatherApi.CaptureSnapshot(), World.GetSystem<WorldTimeSystem>().PlayWorldTime));

    static H2R_WeatherState Describe(in WeatherWorldState state, float playWorldTime) =>
        new(WeatherNetworkCodec.EncodeState(state, playWorldTime));
}
