namespace Thornveil;

/// <summary>What a quest counts.</summary>
public enum TaskType
{
    GetItem = 1,
    HaveItem = 2,
    UseItem = 21,
    Sleep = 22,
    Open_HeCheng = 41,
    Kill_Npc = 51,
    UseMagic = 100,
    FindARuneStone = 101,
}

/// <summary>Where the game reports the deeds that quests count.</summary>
public sealed class QuestTaskProxy : ProxyBase
{
    byte[] progress = [];

    /// <summary>The kind of deed, the item or creature that it concerns (or 0), and how many.</summary>
    [ResetWithGame] public static event Action<TaskType, int, int>? Reported;

    public static void Report(TaskType type, int value = 0, int count = 1) => Reported?.Invoke(type, value, count);

    /// <summary>The bytes of "task.sav".</summary>
    public byte[] Write() => progress;

    /// <summary>Null for a character who has begun no quest.</summary>
    public void Read(byte[]? bytes) => progress = bytes ?? [];

    protected override void OnCreate() => cache = true;
}
