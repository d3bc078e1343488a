namespace Engine.Diagnostics;

/// <summary>The program cannot run as asked. The message is for the person who started it and says what to do.</summary>
public class StartException(string message, Exception? cause = null) : Exception(message, cause);
