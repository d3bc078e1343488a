namespace Vesk.Framework;

/// <summary>
/// A static that must not outlive the run: tests, scenarios and the gallery start the game many times in one process.
/// When the application stops it gets its type's default, or is cleared if it is read-only. On a class it speaks for
/// all the statics in it, except that a read-only one is cleared only if it is marked itself.
/// </summary>
/// <param name="by">The name of a static method of the same class that does it instead.</param>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Event)]
public sealed class ResetWithGameAttribute(string? by = null) : Attribute
{
    public string? By => by;
}

/// <summary>A static that may outlive the run, because what it holds never changes what happens: a memo or a buffer.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field | AttributeTargets.Property)]
public sealed class CacheAttribute : Attribute;
