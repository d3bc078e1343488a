using Thornveil.Launch;

try
{
    return Launcher.Run(CommandLine.Parse(args));
}
catch (Exception e) when (e is StartException or ContentException)
{
    Console.Error.WriteLine(e.Message);
    return Launcher.CouldNotStart;
}
