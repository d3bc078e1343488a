using System.Text;
using Engine.Storage;

namespace Vesk.Utils;

/// <summary>
/// Plain writing and deleting of files.
/// The game does not use it: what must outlast a crash is written by <see cref="SafeFile"/>.
/// </summary>
public static class IOUtils
{
    /// <summary>A missing file is no error, and a failure is only logged.</summary>
    public static void DeleteFile(string path)
    {
        if (!File.Exists(path)) return;
        try
        {
            File.Delete(path);
            Logger.Log("删除文件完成：" + path);
        }
        catch (Exception e) when (SafeFile.IsFailure(e))
        {
            Logger.LogError(e.ToString());
        }
    }

    /// <summary>Without a byte-order mark. The folder must exist.</summary>
    public static void WriteFile(string fileName, string content, Encoding? encoding = null) =>
        File.WriteAllBytes(fileName, (encoding ?? Encoding.UTF8).GetBytes(content));
}
