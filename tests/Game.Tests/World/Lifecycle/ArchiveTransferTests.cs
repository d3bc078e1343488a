using System.IO.Compression;
using System.Text;
using Engine.Storage;

namespace Thornveil.Tests;

public class ArchiveTransferTests : SavedVersionsFixture
{
    [Fact]
    public void AnArchiveGoesToTheServerAndComesBack()
    {
        using var server = ArchiveServer();
        Preferences.SetString(nameof(AppData.gmUrl), $"https://localhost:{server.Port}/");
        ArchiveTransfer.UpLoadSave();
        UntilTold("上传成功");
        Stamp(2);
        Save();

        Relaunch();
        server.BeTrusted();
        ArchiveTransfer.DownLoadSave();
        UntilTold("下载成功");
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.Equal(["POST /upload.php", "GET /download.php?file=Archives.zip"],
            server.Asked.Select(asked => $"{asked.Method} {asked.Target}").Select(line => line.Split('&')[0]));
    }

    [Theory]
    [InlineData("")]
    [InlineData("http://localhost:{0}")]
    public void NothingIsSentWithoutASecureAddress(string setting)
    {
        using var server = ArchiveServer();
        Preferences.SetString(nameof(AppData.gmUrl), string.Format(setting, server.Port));
        ArchiveTransfer.UpLoadSave();
        UntilTold("上传失败");
        Assert.False(server.WasReached);
    }

    [Fact]
    public void AnImportReplacesTheArchiveOnlyByASoundOne()
    {
        using var packed = new MemoryStream();
        packed.Write(ArchiveTransfer.Pack());
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Update, leaveOpen: true)) zip.CreateEntry("../escaped.txt");
        byte[] sound = packed.ToArray(), spoilt = [.. sound];
        spoilt.AsSpan(sound.Length / 3, 200).Fill(0x55);
        Stamp(2);
        Save();

        Relaunch();
        Assert.All([spoilt, sound[..^100], []], (byte[] zip) => Assert.False(ArchiveTransfer.TryImport(zip)));
        Reenter();
        Assert.Equal((2, 2), Versions);

        Relaunch();
        Assert.True(ArchiveTransfer.TryImport(sound));
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.DoesNotContain(AllFiles(), file => file.Contains("escaped"));
    }

    /// <summary>Only the last step is missing: the arrival of the new archive.</summary>
    [Fact]
    public void TheOldArchiveComesBackWhenTheGameDiedDuringAnImport()
    {
        Copy(SaveConst.archivePath, DataFolder.PathOf(".import/new"));
        Directory.Move(SaveConst.archivePath, DataFolder.PathOf(".import/old"));
        Reenter();
        Assert.Equal((1, 1), Versions);
        Assert.False(Directory.Exists(DataFolder.PathOf(".import")));
    }

    /// <summary>A player who puts an older copy back, or starts over, gives his present worlds such a name.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ACopyOfAllSavesStaysWhateverItsName(bool hasArchive)
    {
        string[] names = ["Archives.old", "Archives.new"];
        foreach (string name in names) Copy(SaveConst.archivePath, DataFolder.PathOf(name));
        byte[] archive = ArchiveTransfer.Pack()!;
        if (!hasArchive) Directory.Delete(SaveConst.archivePath, recursive: true);
        Relaunch();
        Assert.Equal(hasArchive ? 1 : 0, MapInfo.ReadAll().Count);
        Assert.True(ArchiveTransfer.TryImport(archive));
        Assert.All(names, name => Assert.True(File.Exists(DataFolder.PathOf($"{name}/World/{WorldName}/block.sav"))));
    }

    static void UntilTold(string tip)
    {
        SpinWait.SpinUntil(() =>
        {
            Frames();
            return LastTip is not null;
        }, TimeSpan.FromSeconds(30));
        Assert.Equal(tip, LastTip);
    }

    /// <summary>Keeps the last zip that was posted and hands it out again. In Latin-1 a character is a byte.</summary>
    static HttpsServer ArchiveServer()
    {
        byte[] zip = [];
        return new() { Answer = request => request.Method == "GET" ? zip : Keep(Encoding.Latin1.GetString(request.Body)) };

        byte[] Keep(string form)
        {
            string boundary = form[..form.IndexOf('\r')];
            string file = form.Split(boundary).Single(part => part.Contains("name=file; filename=Archives.zip"));
            zip = Encoding.Latin1.GetBytes(file.Split("\r\n\r\n", 2)[1][..^2]);
            return [.. """{"status":1,"msg":""}"""u8];
        }
    }
}
