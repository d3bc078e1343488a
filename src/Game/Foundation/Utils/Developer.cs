namespace Thornveil;

/// <summary>The one switch for all debug aids: their panels, buttons and keys exist only while it is on.</summary>
public static class Developer
{
    /// <summary>Set at every start of the game, from the command line.</summary>
    [ResetWithGame]
    public static bool IsOn { get; set; }
}
