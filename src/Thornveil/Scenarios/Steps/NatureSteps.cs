using Engine.Entities;
using ThornveilTileComponent;
using ThornveilTileSystem;
using Vesk.Framework;

namespace Thornveil.Scenarios;

sealed class RipenStep() : Step("ripen I J", "end the minute of the tiles' slow clock now, with this plant's time up")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        World.Default!.GetSystem<TileUpdateSystem>().ResumeAt(TileUpdateSystem.INTERVAL_TIME - 0.01f);
        TileManager.Instance.Grid[words.Int(), words.Int()].Add(new UpdateInterval(0));
    }
}

sealed class SoundReadings : IReadings
{
    public IEnumerable<Reading> All =>
    [
        new("sounds TEXT", "how many short sounds with this in their name are playing", words => Sounds(words.Text())),
    ];

    static int Sounds(string text) => SoundFacade.Instance.ShortSounds.Playing.Count(name => name.Contains(text));
}
