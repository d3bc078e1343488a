using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace Thornveil.Relay;

/// <summary>A password of a few digits is soon guessed, unless whoever guesses has to wait. An empty one lets all in.</summary>
sealed class RoomPassword(string password, RelayOptions limits)
{
    readonly byte[] expected = Encoding.UTF8.GetBytes(password);
    readonly Dictionary<IPAddress, (int Count, TimeSpan Last)> wrongGuesses = [];

    public bool IsSet => expected.Length > 0;

    public bool LocksOut(IPAddress address) => wrongGuesses.GetValueOrDefault(address).Count >= limits.MaxWrongPasswords;

    public bool Accepts(string guess, IPAddress address)
    {
        bool isRight = !IsSet || CryptographicOperations.FixedTimeEquals(expected, Encoding.UTF8.GetBytes(guess));
        if (isRight) wrongGuesses.Remove(address);
        else wrongGuesses[address] = (wrongGuesses.GetValueOrDefault(address).Count + 1, MonotonicClock.Now);
        return isRight;
    }

    public void ForgetOldGuesses(TimeSpan now)
    {
        foreach (var (address, guesses) in wrongGuesses)
            if (now - guesses.Last > limits.PasswordLockout) wrongGuesses.Remove(address);
    }
}
