using Engine.Entities;
using ThornveilTileComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

/// <summary>The game in a generated world, entered as a player enters it: the character stands at the birth point.</summary>
public class WorldFixture : GameFixture
{
    public const string WorldName = "试验场";

    /// <summary>The usual size takes about a second; most tests make do with a narrower world.</summary>
    public WorldFixture(short height = 512, short width = 320, uint seed = 7) : base(height, width)
    {
        Size = new(height, width);
        QuickStart.NewWorld(WorldName, seed, withKit: true);
        UntilPlaying();
        Complaints.Clear();
    }

    public WorldSize Size { get; }
    public ThornveilSaveSystem Saves => World.GetSystem<ThornveilSaveSystem>();

    public static void UntilPlaying() => FramesUntil(() => QuickStart.IsPlaying, maxFrames: 5000);

    public void Save()
    {
        Assert.True(Saves.SaveGame());
        FramesUntil(() => !Saves.IsSaving);
    }

    /// <summary>Stops the rules and drops the changes that were on their way, which a save would count as done.</summary>
    public void StandStill()
    {
        World.GetSystem<SimulationGroup>().Enabled = false;
        Frames(2);
        Drop<TileTypeChangeComponent>();
        Drop<TilePlaceComponent>();
        Drop<LiquidWaterAddBufferData>();
        Drop<LiquidLavaAddBufferData>();

        void Drop<T>() where T : struct, IComponent =>
            Entities.Query().All<T>().ToList().ForEach(cell => Entities.Remove<T>(cell));
    }

    /// <summary>Quits without saving and starts the program again; it stands at the title.</summary>
    public void Relaunch(WorldSize? size = null)
    {
        Restart();
        Launch(size ?? Size);
    }

    /// <summary>Quits without saving, starts again and enters the world as it was last saved.</summary>
    public void Reenter()
    {
        Relaunch();
        QuickStart.EnterWorld(WorldName);
        UntilPlaying();
    }
}
