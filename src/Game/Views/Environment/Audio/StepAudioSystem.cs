namespace Thornveil;

/// <summary>A foot has come down here. It sits on an entity of its own.</summary>
public record struct StepAudioCreateCpt(Vector2 pos) : IComponent;

/// <summary>Gives each step the sound of the tile under the foot.</summary>
[In<SoundAndEffectGroup>]
public sealed class StepAudioSystem : EntitySystem
{
    [Gate] readonly Query steps = new Query().All<StepAudioCreateCpt>();

    public static void CreateStepAudio(Vector2 pos) => World.Default?.Entities.Create(new StepAudioCreateCpt(pos));

    protected override void OnUpdate()
    {
        if (TileManager.Current is not { IsGridReady: true, Grid: var grid }) return;
        foreach (var step in steps)
        {
            var foot = Entities.Get<StepAudioCreateCpt>(step).pos;
            Commands.Destroy(step);
            Sound3DCreateEvent.PostUnvaried(Commands, grid[Round.HalfToEven(foot.Y) - 1, (int)foot.X].Data.FootStepAudio, foot);
        }
    }
}
