namespace Thornveil.Relay;

static class Program
{
    const int Success = 0, CouldNotStart = 2;

    static async Task<int> Main(string[] args)
    {
        if (args is ["--help"])
        {
            Console.WriteLine(RelayOptions.Help);
            return Success;
        }

        RelayServer server;
        try
        {
            server = await RelayServer.StartAsync(RelayOptions.Parse(args));
        }
        catch (Exception e) when (e is FormatException or IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Say(Console.Error, $"The relay cannot start: {e.Message}");
            return CouldNotStart;
        }

        await using (server)
        {
            Say(Console.Out, $"Listening on {server.Url}");
            await server.WaitForSignalAsync();
        }
        return Success;
    }

    /// <summary>A full disk under the log must not end the rooms.</summary>
    static void Say(TextWriter log, string line)
    {
        try
        {
            log.WriteLine(line);
        }
        catch (IOException)
        {
            // There is nobody left to tell.
        }
    }
}
