using System.Diagnostics;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Thornveil.Relay;
using Thornveil.Scenarios;
using static Play.Tests.Peer;

namespace Play.Tests;

public sealed class CertificateTests : IDisposable
{
    readonly string file = Path.GetTempFileName();

    public void Dispose() => File.Delete(file);

    [Fact]
    public async Task ItSpeaksTlsAndEndsInOrderOnASignal()
    {
        var (text, thumbprint) = Issue();
        File.WriteAllText(file, text);
        using var relay = new RelayProcess("--certificate", file);

        Assert.Equal("wss", relay.Url.Scheme);
        using var peer = await Connect(relay.Url, trustedThumbprint: thumbprint);
        await peer.HearsNothing();
        if (OperatingSystem.IsWindows()) return;

        Process.Start("sh", ["-c", $"kill -TERM {relay.Process.Id}"]);
        Assert.Null(await peer.Next());
        await relay.Process.WaitForExitAsync();
        Assert.Equal(0, relay.Process.ExitCode);
    }

    /// <summary>Whatever renews it may have written only part of it when somebody connects.</summary>
    [Fact]
    public async Task NewLinesGetTheRenewedCertificateOnceItIsWhole()
    {
        var (old, oldThumbprint) = Issue();
        var (renewed, renewedThumbprint) = Issue();
        File.WriteAllText(file, old);
        using var relay = new RelayProcess("--certificate", file);
        using var player = await Connect(relay.Url, trustedThumbprint: oldThumbprint);

        for (int written = 0; written < renewed.Length - 30; written += 30)
        {
            File.WriteAllText(file, renewed[..written]);
            using var meanwhile = await Connect(relay.Url, trustedThumbprint: oldThumbprint);
        }
        Assert.True(SpinWait.SpinUntil(() => relay.Log.Any(line => line.Contains("The old certificate stays in use")), 60_000));

        File.WriteAllText(file, renewed);
        using var next = await Connect(relay.Url, trustedThumbprint: renewedThumbprint);
        await player.HearsNothing();
    }

    /// <summary>Reading a pipe into which nobody writes takes as long as a disk that does not answer.</summary>
    [Fact]
    public async Task ADiskThatHangsHoldsUpOneLineAtMost()
    {
        if (OperatingSystem.IsWindows()) return;
        var (text, thumbprint) = Issue();
        File.WriteAllText(file, text);
        using var relay = new RelayProcess("--certificate", file);
        Process.Start("sh", ["-c", $"rm '{file}' && mkfifo '{file}'"]).WaitForExit();

        using var through = await await Task.WhenAny(
            Connect(relay.Url, trustedThumbprint: thumbprint), Connect(relay.Url, trustedThumbprint: thumbprint));
        await through.HearsNothing();
    }

    [Theory]
    [InlineData("another's key")]
    [InlineData("a locked key")]
    [InlineData("no key")]
    [InlineData("nothing")]
    public async Task WhatIsNoCertificateIsRefusedInASentence(string content)
    {
        using var key = ECDsa.Create();
        string certificate = Issue().Text.Split("-----BEGIN PRIVATE")[0];
        File.WriteAllText(file, content switch
        {
            "another's key" => certificate + key.ExportPkcs8PrivateKeyPem(),
            "a locked key" => certificate + key.ExportEncryptedPkcs8PrivateKeyPem(
                "passphrase", new(PbeEncryptionAlgorithm.Aes128Cbc, HashAlgorithmName.SHA256, iterationCount: 1)),
            "no key" => certificate,
            _ => "",
        });
        string[] words = [typeof(RelayServer).Assembly.Location, "--listen", "127.0.0.1:0", "--certificate", file];
        var run = await TheProgram.RunToItsEnd(Process.Start(
            new ProcessStartInfo("dotnet", words) { RedirectStandardOutput = true, RedirectStandardError = true })!);
        Assert.Equal((2, $"The relay cannot start: {file} must hold a certificate with its own key, and no passphrase."),
            (run.ExitCode, run.Output.Trim()));
    }

    static (string Text, string Thumbprint) Issue()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var certificate = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256)
            .CreateSelfSigned(DateTimeOffset.Now.AddDays(-1), DateTimeOffset.Now.AddDays(1));
        return ($"{certificate.ExportCertificatePem()}\n{key.ExportPkcs8PrivateKeyPem()}\n", certificate.Thumbprint);
    }
}
