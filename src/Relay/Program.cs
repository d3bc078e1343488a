using System.Security.Cryptography;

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
        catch (Exception e) when (e is FormatException or IOException or CryptographicException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"The relay cannot start: {e.Message}");
            return CouldNotStart;
        }

        await using (server)
        {
            Console.WriteLine($"Listening on {server.Url}");
            await server.WaitForSignalAsync();
        }
        return Success;
    }
}
