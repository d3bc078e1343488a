using Engine.Time;

namespace Thornveil.Network;

/// <summary>The host's record of another player. It outlasts a dropped line, and ends when he leaves the room.</summary>
public sealed class Guest(string uid, uint unitId, Credit credit)
{
    public const int ChatDisplayNameCharacterLimit = 24;
    const int BackpackSlots = 30;

    /// <summary>The name by which the relay knows him.</summary>
    public string Uid => uid;

    /// <summary>Pays for what is done for him after his messages.</summary>
    public Credit Credit => credit;

    /// <summary>His player's, and the first of his block of ids.</summary>
    public uint UnitId => unitId;

    public uint UnitIdRangeMax => unitId + UnitIds.BlockSize - 1;

    /// <summary>None for the first frames.</summary>
    public Entity Player => UnitManager.Instance.GetEntity(unitId);

    public string RoleName { get; set => field = NormalizePlayerDisplayName(value); } = ConsoleMessageText.SomePlayer;
    public short SpawnI { get; set; }
    public short SpawnJ { get; set; }
    public Vector2 SpawnPlace => CurrentWorld.FootOf(new(SpawnJ, SpawnI));
    public bool IsOnline { get; internal set; } = true;

    /// <summary>He has confirmed the latest copy of the world.</summary>
    public bool HasWorld { get; internal set; }

    /// <summary>He has told of his player since, which he does only when his loading view has gone.</summary>
    internal bool SeesWorld { get; set; }

    /// <summary>When that copy was ordered, in real time.</summary>
    internal double WaitsSince { get; set; } = Clock.Real;

    /// <summary>
    /// He was here before this game was restarted, and has not got its world yet. His dealings until then were meant for the
    /// previous game, in which units had other ids, and he may have had a container open.
    /// </summary>
    internal bool SpeaksOfFormerGame { get; set; }

    /// <summary>The hit points that he himself told last.</summary>
    internal float ReportedHp { get; set; }

    /// <summary>What he has told of his bag, by slot. This game's guests tell nothing.</summary>
    public ItemAmount[] Backpack => field ??= new ItemAmount[BackpackSlots];

    public bool Owns(uint id) => UnitIds.OwnerOf(id) == UnitIds.OwnerOf(unitId);

    public static string NormalizePlayerDisplayName(string? playerName)
    {
        string line = ConsoleMessageText.OneLine(playerName).Shorten(ChatDisplayNameCharacterLimit);
        string name = FilterHelper.FilterWordsForName(line);
        return string.IsNullOrWhiteSpace(name) ? ConsoleMessageText.SomePlayer : name;
    }
}
