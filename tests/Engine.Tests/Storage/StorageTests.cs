using Engine.Storage;
using Engine.Time;
using Microsoft.Win32.SafeHandles;

namespace Engine.Tests.Storage;

public class StorageTests : RunningApp
{
    [Fact]
    public void PreferencesOutliveTheRunWithTheirTypes()
    {
        Preferences.SetInt("count", 3);
        Preferences.SetFloat("volume", 0.25f);
        Preferences.SetString("name", "荆棘");
        Preferences.SetInt("gone", 1);
        Preferences.Delete("gone");
        Assert.False(File.Exists(DataFolder.PathOf(Preferences.FileName)));

        Restart();

        Assert.Equal((3, 0.25f, "荆棘"),
            (Preferences.GetInt("count"), Preferences.GetFloat("volume"), Preferences.GetString("name")));
        Assert.Equal(-1, Preferences.GetInt("volume", -1));
        Assert.False(Preferences.Has("gone"));
    }

    /// <summary>In play another thread writes them.</summary>
    [Fact]
    public void TheNewestPreferencesAreOnTheDiskWhenTheGameEnds()
    {
        Clock.Restart(scripted: false);
        for (int count = 1; count <= 20; count++)
        {
            Preferences.SetInt("count", count);
            Preferences.Flush();
        }
        Restart();

        Assert.Equal(20, Preferences.GetInt("count"));
    }

    [Theory]
    [InlineData("{\"count\": {\"Int\": 3"), InlineData(""), InlineData("null"), InlineData("[1]")]
    public void DamagedPreferencesAreKeptAside(string content)
    {
        string file = DataFolder.PathOf(Preferences.FileName);
        File.WriteAllText(file, content);

        Restart();

        Assert.Equal(7, Preferences.GetInt("count", 7));
        Assert.Equal(content, File.ReadAllText(file + ".damaged"));
        Assert.Contains(file + ".damaged", Assert.Single(Complaints));
    }

    [Theory]
    [InlineData("\uFEFF{\"count\": {\"Int\": 3}}"), InlineData("{\"count\": {\"Int\": 3},}")]
    public void PreferencesMayBeWrittenByHand(string content)
    {
        File.WriteAllText(DataFolder.PathOf(Preferences.FileName), content);

        Restart();

        Assert.Equal(3, Preferences.GetInt("count"));
    }

    [Fact]
    public void AWriteThatFailsHalfwayLeavesTheOldFileAlone()
    {
        string file = DataFolder.PathOf("saves/one.sav");
        SafeFile.Write(file, "old");

        Assert.Throws<IOException>(() => SafeFile.Write(file, FillTheDisk));

        Assert.Equal("old", File.ReadAllText(file));
        Assert.Single(Directory.GetFiles(Path.GetDirectoryName(file)!));
    }

    /// <summary>Otherwise the file would count as being on the disk. Nothing is open under this number.</summary>
    [Fact]
    public void AFlushThatFailsIsTold()
    {
        using var nothing = new SafeFileHandle(int.MaxValue, ownsHandle: false);
        if (!OperatingSystem.IsWindows()) Assert.Throws<IOException>(() => Disk.Flush(nothing, "nothing"));
    }

    [Fact]
    public void AFirstWriteThatFailsLeavesNoFolder()
    {
        Assert.Throws<IOException>(() => SafeFile.Write(DataFolder.PathOf("saves/one.sav"), FillTheDisk));

        Assert.False(Directory.Exists(DataFolder.PathOf("saves")));
    }

    [Fact]
    public void WhatAVirusScannerHasOpenIsTriedAgainButNotWhatStaysOpen()
    {
        Assert.Equal(3, TriesUntilClosed("written"));

        Assert.Throws<IOException>(() => SafeFile.Retry("kept open", () => OpenUntil(false)));
        Assert.Equal(1, TriesUntilClosed("kept open"));
        Assert.Equal(3, TriesUntilClosed("written"));

        static int TriesUntilClosed(string path)
        {
            int tries = 0;
            try { SafeFile.Retry(path, () => OpenUntil(++tries == 3)); }
            catch (IOException) { }
            return tries;
        }

        static void OpenUntil(bool isClosed)
        {
            const int SharingViolation = unchecked((int)0x8007_0020);
            if (!isClosed) throw new IOException("The file is open in another program.", SharingViolation);
        }
    }

    static void FillTheDisk(Stream stream)
    {
        stream.Write("ne"u8);
        throw new IOException("The disk is full.");
    }
}
