using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Engine.Storage;

namespace Thornveil;

/// <summary>One line of JSON that a kill at any moment leaves readable. A damaged file is never written over.</summary>
/// <param name="subject">What it is called in the log, and to the player.</param>
abstract class AccountFile<TData>(string path, string subject, JsonTypeInfo<TData> json) : IAccountFile<TData> where TData : class
{
    Task writing = Task.CompletedTask;
    bool isUnreadable;

    protected string Main => path;
    protected string Temporary => path + ".tmp";

    /// <summary>What is read when the file is missing or damaged.</summary>
    protected abstract string Fallback { get; }

    public TData? Read()
    {
        var data = TryRead(Main);
        isUnreadable = data is null && File.Exists(Main);
        if (isUnreadable) SaveDamage.NoteUnreadable(subject, Main);
        return data ?? TryRead(Fallback);
    }

    public void Write(TData data)
    {
        byte[] text = JsonSerializer.SerializeToUtf8Bytes(data, json);
        writing = writing.ContinueWith(_ => WriteNow(text), TaskScheduler.Default);
    }

    public void WaitForDisk() => writing.GetAwaiter().GetResult();

    protected abstract void Replace(byte[] text);

    protected TData? TryRead(string file)
    {
        try
        {
            return File.Exists(file) ? JsonSerializer.Deserialize(File.ReadAllText(file), json) : null;
        }
        catch (Exception e) when (e is JsonException || SafeFile.IsFailure(e))
        {
            Debug.LogError($"读取{subject}存档失败：{e.Message}");
            return null;
        }
    }

    void WriteNow(byte[] text)
    {
        try
        {
            if (isUnreadable && File.Exists(Main)) SafeFile.KeepAside(Main);
            isUnreadable = false;
            Replace(text);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Debug.LogError($"保存{subject}存档失败：{e.Message}");
        }
    }
}

sealed class AchievementFile(string path) : AccountFile<AchievementSaveData>(path, "成就", AccountJson.Default.AchievementSaveData)
{
    protected override string Fallback => Temporary;

    protected override void Replace(byte[] text)
    {
        // A temporary file that was read in place of the real one is the only copy, and the write begins by deleting it.
        if (!File.Exists(Main) && TryRead(Temporary) is not null) SafeFile.Rename(Temporary, Main);
        SafeFile.Write(Main, text);
    }
}

/// <summary>It keeps the write before the last as a backup.</summary>
sealed class CollectionFile(string path) : AccountFile<CollectionSaveData>(path, "图鉴", AccountJson.Default.CollectionSaveData)
{
    protected override string Fallback => Main + ".bak";

    protected override void Replace(byte[] text)
    {
        SafeFile.Write(Temporary, text);
        if (TryRead(Temporary) is null) throw new IOException("临时存档校验失败");
        if (File.Exists(Main)) SafeFile.Write(Fallback, File.ReadAllBytes(Main));
        SafeFile.Replace(Temporary, Main);
    }
}
