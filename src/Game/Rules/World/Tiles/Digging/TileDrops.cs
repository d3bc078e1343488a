namespace Thornveil;

/// <summary>Throws items out of the tile world, as requests to the units. The order of the draws is part of a seed.</summary>
public readonly struct TileDrops(CommandBuffer commands, RandomSystem randomSystem)
{
    const int ItemPopAudio = 225;
    const int FlattestAngle = 45, SteepestAngle = 134;
    const int SlowestSpeed = 3, FastestSpeed = 4;

    public ref XorShift32 Random => ref randomSystem.Stream;

    public static UnitCreateComponent Request(int itemId, int count, Vector2 from, ref XorShift32 random) => new()
    {
        unitType = UnitType.ITEM,
        info = UnitManager.GetDropItemInfo(itemId, count),
        unitPos = from,
        angle = random.NextInt(FlattestAngle, SteepestAngle + 1),
        velocity = random.NextInt(SlowestSpeed, FastestSpeed + 1),
        local = true,
    };

    public void Throw(int itemId, int count, Vector2 from) => commands.Create(Request(itemId, count, from, ref Random));

    public void Throw(ItemUnitComponent pile, Vector2 from) => commands.Create(Request(pile, from));

    /// <summary>The pile is never swept up.</summary>
    public void ThrowPersistent(ItemUnitComponent pile, Vector2 from)
    {
        var units = UnitManager.Instance;
        units.MarkMapEntityPersistent(units.Enqueue(Request(pile, from).ToRecord(units.NextUnitId())));
    }

    /// <summary>Only the host digs, so the room hears it from him.</summary>
    public void Play(int audioId, Vector2 at)
    {
        if (ConfigManager.Instance.AudioDataMap.TryGetValue(audioId, out var audio))
            commands.Create(Sound3DCreateEvent.Of(audio, at, ref Random) with { audioId = audioId, netSync = true });
    }

    public void PlayItemPop(Vector2 at) => Play(ItemPopAudio, at);

    UnitCreateComponent Request(ItemUnitComponent pile, Vector2 from) =>
        Request(pile.itemId, pile.count, from, ref Random) with { info = ItemBlob.Write(pile) };
}
