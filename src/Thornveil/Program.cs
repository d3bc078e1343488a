using Engine.Hosting;
using Thornveil.Launch;

try
{
    return Launcher.Run(CommandLine.Parse(args));
}
catch (Exception e) when (e is StartException or ContentException or NoWindowException)
{
    Console.Error.WriteLine(e.Message);
    return Launcher.CouldNotStart;
}
