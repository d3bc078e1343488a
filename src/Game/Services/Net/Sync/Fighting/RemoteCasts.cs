using ThornveilPlayerSystem;

namespace Thornveil.Network;

/// <summary>
/// The glow, the beam and the sound of another player's spell. Each cue travels as the info of an effect; versions that
/// do not know it ignore it.
/// </summary>
public sealed class RemoteCasts : RoomSubject
{
    const float LongestGlowSeconds = 10;

    readonly Dictionary<Entity, CastShow> shows = [];

    protected internal override void Begin()
    {
        OnReport<PlayerReport.Cast>(cast =>
        {
            var told = Describe(Room.Manager.LocalUnitId, cast.Cue);
            if (IsHost) Room.SendToRoom(new H2R_EffectSpawn(told));
            else Room.SendToHost(told);
        });
        FromGuest<C2H_EffectSpawn>((guest, told) =>
        {
            // Never in another player's name.
            if (guest.Owns(told.CreatorUnitId) || !Entities.Has<PlayerUnitComponent>(Units.GetEntity(told.CreatorUnitId)))
                Publish(told);
        });
        FromHost<H2R_EffectSpawn>(told => Show(told.Effect));
    }

    /// <summary>He would glow and hum for ever.</summary>
    protected internal override void OnGuestAway(Guest guest) => Publish(Describe(guest.UnitId, new(CastMoment.Stop)));

    protected internal override void OnFrame()
    {
        foreach (var (caster, show) in shows)
        {
            if (Entities.Exists(caster)) continue;
            show.Show(new(CastMoment.Stop));
            shows.Remove(caster);
        }
    }

    static C2H_EffectSpawn Describe(uint casterId, CastCue cue) => new(casterId, cue.Place, BytePackage.Encode(info =>
    {
        info.WriteByte((byte)cue.Moment);
        info.WriteInt(cue.MagicId);
        info.WriteFloat(cue.Angle);
        info.WriteFloat(cue.End.X);
        info.WriteFloat(cue.End.Y);
        info.WriteFloat(cue.Seconds);
    }));

    static CastCue? Read(C2H_EffectSpawn told)
    {
        var info = new BytePackage(told.Info);
        info.BeginRead();
        var cue = new CastCue(
            (CastMoment)info.ReadByte(), info.ReadInt(), Sanitizer.NearTheWorld(told.Place), info.ReadFloat(),
            Sanitizer.NearTheWorld(new(info.ReadFloat(), info.ReadFloat())), Math.Min(info.ReadFloat(), LongestGlowSeconds));
        return info.Failed ? null : cue;
    }

    void Publish(C2H_EffectSpawn told)
    {
        Show(told);
        Room.SendToRoom(new H2R_EffectSpawn(told));
    }

    void Show(C2H_EffectSpawn told)
    {
        var caster = Units.GetEntity(told.CreatorUnitId);
        bool isRemotePlayer = Entities.Has<PlayerUnitComponent>(caster) && Entities.Has<UnLocalUnitComponent>(caster);
        if (!isRemotePlayer || Read(told) is not { } cue) return;

        if (!shows.TryGetValue(caster, out var show)) shows[caster] = show = new(World, caster);
        show.Show(cue);
    }
}
