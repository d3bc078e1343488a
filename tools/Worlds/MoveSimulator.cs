using Engine.Entities;
using Engine.Hosting;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Worlds;

/// <summary>The game's player, worked by the move stick and the jump button, one short move at a time.</summary>
sealed class MoveSimulator
{
    /// <summary>The stick is pushed from one frame to another. A move ends when he stands after that, or has swum.</summary>
    public readonly record struct Move(Vector2 Stick, int From, int To, bool Jumps = false);

    /// <summary>In frames: running one cell, and the top and the end of a jump on level ground.</summary>
    const int Stride = 11, Apex = 27, Landing = 54;

    const int LongestFall = 180, Unhurt = 1000;

    public static readonly Move[] Moves =
    [
        new(Vector2.UnitY, 0, Apex, Jumps: true),
        new(-Vector2.UnitY, 0, Stride),
        .. MovesTo(side: -1),
        .. MovesTo(side: 1),
    ];

    readonly EntityManager entities = World.Default!.Entities;
    readonly Entity player;

    public MoveSimulator(Vector2 entrance)
    {
        UnitManager.Instance.ResetForMapEditorPreview(entrance);
        while (!entities.Has<UnitInitedComponent>(player = UnitManager.Instance.GetLocalPlayer())) App.Step();
    }

    bool Stands => entities.Get<UnitColliderStatusComponent>(player).Bottom;
    bool Swims => entities.Has<UnitInWaterComponent>(player);

    /// <summary>Where his feet come to rest; null if they do not.</summary>
    public Vector2? Try(Vector2 start, Move move)
    {
        entities.PlaceUnit(player, start);
        Push(Vector2.Zero);
        Push(Vector2.Zero);

        if (move.Jumps) InputManager.Instance!.TouchJumpBtn();
        for (int frame = 0; frame < LongestFall; frame++)
        {
            Push(frame >= move.From && frame < move.To ? move.Stick : Vector2.Zero);
            bool hasLanded = move.Jumps && frame > Stride && Stands;
            if (hasLanded || (frame >= move.To && (Stands || Swims))) return entities.Get<Position>(player).XY;
        }
        return null;
    }

    static Move[] MovesTo(int side) =>
    [
        new(new(side, 0), 0, Stride),
        new(new(side, 0), 0, Landing),
        new(new(side, 1), 0, Stride),
        new(new(side, -1), 0, Stride),
        new(new(side, 1), 0, Landing, Jumps: true),
        new(new(side, 0), 0, Stride, Jumps: true),
        new(new(side, 0), Apex - Stride, Apex + Stride / 2, Jumps: true),
    ];

    /// <summary>For one frame. What a fall costs him does not count.</summary>
    void Push(Vector2 stick)
    {
        InputManager.Instance!.MoveJoyStickVector(stick);
        entities.Get<PlayerInfomationComponent>(player).hp = Unhurt;
        World.Default!.Update();
    }
}
