using Engine.Storage;

namespace Thornveil.Platform;

/// <summary>
/// The accounts that this device remembers. They are one preference: name, "|", sealed password, "|", and so on.
/// </summary>
public sealed class PassportMgrModel : Model
{
    /// <summary>Not a record, whose text form would give the password away.</summary>
    public sealed class Passport(string name, string secret)
    {
        public string passport => name;
        public string password => secret;
    }

    const char Separator = '|';

    readonly List<Passport> accounts =
    [
        .. Preferences.GetString(PlayerPrefsHelper.Passport).Split(Separator).Chunk(2).Where(pair => pair.Length == 2)
            .Select(pair => new Passport(pair[0], PasswordVault.Open(pair[1]) ?? pair[1])),
    ];

    /// <summary>It is dropped after every login, so ask each time.</summary>
    public static PassportMgrModel Instance => ModelManager.Instance.GetModel<PassportMgrModel>();

    /// <summary>The one used last comes first.</summary>
    public IReadOnlyList<Passport> list => accounts;

    public Passport? GetPassport(string passport) => accounts.Find(account => account.passport == passport);

    /// <summary>Puts the account first, with this password. True when it is a new one.</summary>
    public bool AddPassport(string passport, string? password)
    {
        if (passport.Contains(Separator)) return false;
        if (accounts is [var first, ..] && first.passport == passport && first.password == (password ?? "")) return false;

        bool isNew = accounts.RemoveAll(account => account.passport == passport) == 0;
        accounts.Insert(0, new(passport, password ?? ""));
        Write();
        return isNew;
    }

    public void DelPassport(string passport)
    {
        if (accounts.RemoveAll(account => account.passport == passport) > 0) Write();
    }

    public override void Dispose()
    {
        accounts.Clear();
        base.Dispose();
    }

    void Write()
    {
        var pieces = accounts.SelectMany(account => new[] { account.passport, PasswordVault.Seal(account.password) });
        Preferences.SetString(PlayerPrefsHelper.Passport, string.Join(Separator, pieces));
        Preferences.Flush();
    }
}
