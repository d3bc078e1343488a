using System.Buffers.Binary;
using Engine.Storage;
using ThornveilUnitComponent;

namespace Thornveil.Scenarios;

sealed class SetGuideStepStep() : Step("set guide step N", "a script has no guide unless it asks; 0 is a new player's first step")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        GuideSys.Instance.MainStep = words.Int();
        player.Frames(2);
    }
}

sealed class SetQuestStep() : Step("set quest N", "the character has this quest and no other, with nothing done for it")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        byte[] record = new byte[QuestTaskProxy.RecordSize];
        BinaryPrimitives.WriteInt32BigEndian(record, words.Int());
        QuestTaskProxy.Instance.Read(record);
    }
}

sealed class SlayStep() : Step("slay NAME", "a blow of the player that no creature survives")
{
    public override void Play(Words words, ScenarioPlayer player) => Actors.Entities.Create(new UnitAttackRectComponent
    {
        attackRect = Actors.Entities.UnitBox(words.Unit()),
        damage = 100_000,
        attackerEntity = UnitManager.Instance.GetLocalPlayer(),
        destoryEntityAfterAttack = true,
    });
}

sealed class ExpectNoWritesStep() : Step("write nothing for N frames|seconds", "fails if a file of the data folder changes")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var before = Files();
        player.Frames(words.Duration());
        if (Files().Except(before).FirstOrDefault().Path is { } written) throw new StepFailure($"{written} was written");
    }

    static List<(string Path, DateTime Time)> Files() =>
        [.. Directory.GetFiles(DataFolder.Root, "*", SearchOption.AllDirectories)
            .Select(file => (file, File.GetLastWriteTimeUtc(file)))];
}

sealed class ProgressReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("guide", "its step, 19 when it is finished", _ => GuideSys.Instance.MainStep),
        new("quest", "the id of the current one", _ => QuestTaskProxy.Instance.lastModel!.id),
        new("quest.count", "its progress", _ => QuestTaskProxy.Instance.lastModel!.count),
        new("achievement ID", "locked, unlocked or claimed", words => AchievementService.Instance.GetProgress(words.Int()) switch
        {
            { RewardClaimed: true } => "claimed",
            { Unlocked: true } => "unlocked",
            _ => "locked",
        }),
        new("achievement.count ID", "the sum of its conditions' values",
            words => AchievementService.Instance.GetProgress(words.Int())?.Values.Sum() ?? 0),
        new("found ENTRY", "yes once the encyclopedia has it", words => CollectionService.Instance.IsUnlocked(words.Int())),
    ];
}
