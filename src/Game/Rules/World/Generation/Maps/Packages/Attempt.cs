using System.Diagnostics.CodeAnalysis;

namespace Thornveil.MapEditor;

static class Attempt
{
    /// <summary>A damaged package can fail in many ways, and none of them may keep the other packages from being used.</summary>
    public static bool TryRead<T>(Func<T> read, [NotNullWhen(true)] out T? result, out string error) where T : class
    {
        try
        {
            result = read();
            error = "";
        }
        catch (Exception damage)
        {
            result = null;
            error = damage.Message;
        }
        return result is not null;
    }
}
