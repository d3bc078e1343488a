using Thornveil.Launch;

try
{
    return Launcher.Run(CommandLine.Parse(args));
}
catch (Exception e) when (e is StartException or ContentException)
{
    Console.Error.WriteLine(e.Message);
    if (Console.OpenStandardError() == Stream.Null) Engine.Hosting.Window.TellAlone(Launcher.Title, e.Message);
    return Launcher.CouldNotStart;
}
