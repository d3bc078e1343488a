namespace Thornveil.Tests;

public sealed class AccountFileTests : GameFixture
{
    const int Digger = 1003;

    static int Digs => AchievementService.Instance.GetProgress(Digger)?.Values.Sum() ?? 0;

    /// <summary>
    /// Each row is what a kill leaves at one step of a write, or what an older version may have left: the file, its ".tmp" and
    /// its ".bak". 1 is the progress before the write and 2 that after it; "~" is half a file and "-" none.
    /// </summary>
    [Theory]
    [InlineData("1 ~ -", 1, 1), InlineData("1 2 -", 1, 1), InlineData("1 2 ~", 1, 1), InlineData("1 2 1", 1, 1)]
    [InlineData("2 - 1", 2, 2), InlineData("- 2 1", 2, 1), InlineData("- ~ -", 0, 0), InlineData("~ - 1", 0, 1)]
    public void BothFilesComeThroughAKillAtEveryStep(string left, int digs, int finds)
    {
        string[] names = ["Achievement.json", "Collection.json"];
        var first = Progress(Mud);
        var second = Progress(Stone);
        Restart();
        Directory.Delete(AccountFiles.Folder, recursive: true);
        Directory.CreateDirectory(AccountFiles.Folder);
        foreach (var (index, name) in names.Index())
        {
            foreach (var (state, ending) in left.Split(' ').Zip(["", ".tmp", ".bak"]).Where(pair => pair.First != "-"))
                File.WriteAllText(PathOf(name + ending),
                    state switch { "1" => first[index], "2" => second[index], _ => second[index][..40] });
        }

        Startup.Launch();
        Assert.Equal((digs, finds), (Digs, CollectionService.Instance.CurrentProgress));
        SaveDamage.TellPlayer();
        int alerts = 0;
        for (; Views.GetActiveView<PanelAlert>() is not null; alerts++)
        {
            Views.HideView(ViewName.PanelAlert);
            Seconds(1);
        }
        Assert.Equal(left[0] == '~' ? 2 : 0, alerts);

        // The next write loses nothing either, not even a file that could not be read.
        Progress(Wood);
        Restart();
        Startup.Launch();
        Assert.Equal((digs + 1, finds + 1), (Digs, CollectionService.Instance.CurrentProgress));
        Assert.All(names, name => Assert.Equal(left[0] == '~', File.Exists(PathOf(name + ".damaged"))));

        string[] Progress(int tileId)
        {
            AchievementService.Instance.Report(AchievementConditionType.DigTile, tileId);
            CollectionService.Instance.ReportItemMined(tileId);
            AccountFiles.Flush();
            return [.. names.Select(name => File.ReadAllText(PathOf(name)))];
        }
    }

    [Fact]
    public void AnOldFileIsMigratedAndWhatTheTablesDoNotKnowIsKept()
    {
        Directory.CreateDirectory(AccountFiles.Folder);
        File.WriteAllText(PathOf("Achievement.json"), """
            {"version":1,"achievements":[{"achievementId":1002,"unlocked":true,"unlockTime":9,"conditionIds":[7],"values":[1]},
            {"achievementId":1028,"unlocked":true,"rewardClaimed":true,"unlockTime":5}]}
            """);
        File.WriteAllText(PathOf("Collection.json"), """
            {"version":9,"maxProgress":20,"unlockedIds":[77],"claimedRewardIds":null,"x":1}
            """);

        Facade.Instance.PostNotification(ArchiveTransfer.NOTI_ARCHIVE_REPLACED);
        Assert.Equal("""
            {"version":2,"achievements":[
            {"achievementId":1002,"unlocked":false,"rewardClaimed":false,"popupShown":false,"unlockTime":0,
            "conditionIds":[7],"values":[1]},
            {"achievementId":1028,"unlocked":true,"rewardClaimed":true,"popupShown":false,"unlockTime":5,
            "conditionIds":[],"values":[]}]}
            """.ReplaceLineEndings(""), File.ReadAllText(PathOf("Achievement.json")));

        Assert.True(CollectionService.Instance.HasClaimableReward);
        CollectionService.Instance.ReportItemMined(Mud);
        Restart();
        Assert.Matches("""
            ^{"version":1,"maxProgress":20,"unlockedIds":\[77,10000],"claimedRewardIds":\[],
            "unlockRecords":\[{"id":10000,"time":\d+,"source":2}]}$
            """.ReplaceLineEndings(""), File.ReadAllText(PathOf("Collection.json")));
    }

    [Fact]
    public void OfWritesThatNobodyWaitedForTheLastStaysAsItWasGiven()
    {
        var file = new CollectionFile(PathOf("Quick.json"));
        CollectionSaveData data = new();
        for (data.MaxProgress = 1; data.MaxProgress <= 10; data.MaxProgress++) file.Write(data);
        file.WaitForDisk();
        Assert.Equal(10, file.Read()!.MaxProgress);
    }

    /// <summary>Who unzips a stranger's archive unzips its links too.</summary>
    [Theory, InlineData(".tmp"), InlineData(".bak")]
    public void NoProgressIsWrittenThroughALink(string ending)
    {
        var file = new CollectionFile(PathOf("Linked.json"));
        file.Write(new());
        file.WaitForDisk();
        File.WriteAllText(PathOf("own"), "his own");
        File.CreateSymbolicLink(PathOf($"Linked.json{ending}"), PathOf("own"));
        file.Write(new());
        file.WaitForDisk();
        Assert.Equal("his own", File.ReadAllText(PathOf("own")));
    }

    static string PathOf(string name) => Path.Combine(AccountFiles.Folder, name);
}
