using System.Net.Security;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Thornveil.Relay;

/// <summary>The relay's certificate. It is renewed every few weeks, and a restart would end all rooms.</summary>
sealed class CertificateFile
{
    readonly string path;
    readonly ILogger log;
    readonly Lock gate = new();
    byte[] content;
    SslStreamCertificateContext current;
    string? fault;

    /// <exception cref="InvalidDataException">The file holds none that can be used.</exception>
    public CertificateFile(string path, ILogger log)
    {
        this.path = path;
        this.log = log;
        content = File.ReadAllBytes(path);
        current = Parse(content);
    }

    /// <summary>For a new connection. While the file is half written, or holds nothing of use, the last good one stays.</summary>
    public SslStreamCertificateContext Latest()
    {
        // A disk that hangs holds up the one who looks, and nobody else.
        if (gate.TryEnter())
        {
            try
            {
                LookForNew();
            }
            finally
            {
                gate.Exit();
            }
        }
        return current;
    }

    void LookForNew()
    {
        string? faultBefore = fault;
        try
        {
            fault = null;
            byte[] found = File.ReadAllBytes(path);
            if (!found.AsSpan().SequenceEqual(content)) Take(found);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            fault = e.Message;
            if (fault != faultBefore) log.LogWarning("The old certificate stays in use: {Fault}", fault);
        }
    }

    void Take(byte[] found)
    {
        current = Parse(found);
        content = found;
        log.LogInformation(
            "New connections get the new certificate, which expires on {End:yyyy-MM-dd}", current.TargetCertificate.NotAfter);
    }

    SslStreamCertificateContext Parse(byte[] bytes)
    {
        try
        {
            return Path.GetExtension(path) is ".pfx" or ".p12"
                ? SslStreamCertificateContext.Create(
                    X509CertificateLoader.LoadPkcs12(bytes, null), X509CertificateLoader.LoadPkcs12Collection(bytes, null))
                : ParsePem(Encoding.UTF8.GetString(bytes));
        }
        catch (Exception e) when (e is CryptographicException or ArgumentException or NotSupportedException)
        {
            throw new InvalidDataException($"{path} must hold a certificate with its own key, and no passphrase.", e);
        }
    }

    static SslStreamCertificateContext ParsePem(string text)
    {
        var chain = new X509Certificate2Collection();
        chain.ImportFromPem(text);

        // Windows cannot speak TLS with a key that has only been read from PEM.
        using var own = X509Certificate2.CreateFromPem(text, text);
        byte[] portable = own.Export(X509ContentType.Pkcs12);
        return SslStreamCertificateContext.Create(X509CertificateLoader.LoadPkcs12(portable, null), chain);
    }
}
