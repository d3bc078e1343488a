using Engine.Entities;
using Engine.Graphics;
using Engine.Input;

namespace Thornveil.Scenarios;

sealed class RoamStep() : Step(
    "roam N frames|seconds", "run, jump and dig through the world by keys and mouse, while things are built and the zoom changes")
{
    public override void Play(Words words, ScenarioPlayer player)
    {
        var roamer = new Roamer();
        for (int frame = 0, frames = words.Duration(); frame < frames; frame++)
        {
            roamer.Act(frame);
            player.Frames(1);
        }
        roamer.Hands.LetGo();
        Console.WriteLine(roamer);
    }
}

/// <summary>A restless player: he digs what stops him, now and then a shaft, and turns where he gets no further.</summary>
sealed class Roamer
{
    const int FramesAChange = 10, FramesAZoom = 200, FramesAJump = 45, Reach = 24;
    const int FramesAShaft = 1800, FramesInAShaft = 300, Patience = 400;

    /// <summary>Earth, torch, platform, sand, fireplace, chest, crafting table, bed: every kind of picture.</summary>
    static readonly int[] Built = [10000, 180001, 100000, 140000, 200023, 50000, 60000, 170000];

    readonly Random chance = new(1);

    readonly HashSet<Cell> visited = [];
    Cell? digging;
    int side = 1, lastColumn, framesInColumn, columns, dug;

    public HeldActions Hands { get; } = new();

    public void Act(int frame)
    {
        var feet = TileManager.Instance.Grid.At(Actors.Entities.Get<Position>(Actors.Find("player")).XY + new Vector2(0, 0.5f));
        KeepGoing(feet);

        bool sinks = frame % FramesAShaft >= FramesAShaft - FramesInAShaft;
        var ahead = feet.Offset(0, side);
        if (sinks) Dig([feet.Below, feet.Below.Left, feet.Below.Right]);
        else if (framesInColumn > FramesAJump) Dig([ahead.Above, ahead]);
        else Dig([]);
        Hands.Set(GameAction.Left, !sinks && side < 0);
        Hands.Set(GameAction.Right, !sinks && side > 0);
        Hands.Set(GameAction.Up, !sinks && digging is null && frame % FramesAJump < FramesAJump / 2);

        if (frame % FramesAZoom == 0) RenderManager.Instance.ViewScale = RenderManager.ViewScaleMin + chance.NextSingle();
        if (frame % FramesAChange == 0) Change(feet.Offset(chance.Next(-Reach, Reach) / 2, chance.Next(-Reach, Reach)));
    }

    public override string ToString() => $"He ran {columns} columns through {visited.Count} cells, and dug {dug} tiles.";

    void KeepGoing(Cell feet)
    {
        visited.Add(feet);
        if (Math.Abs(feet.J - lastColumn) == 1) columns++;
        framesInColumn = feet.J == lastColumn ? framesInColumn + 1 : 0;
        lastColumn = feet.J;
        if (framesInColumn > Patience)
        {
            side = -side;
            framesInColumn = 0;
        }
    }

    void Dig(Cell[] wanted)
    {
        if (digging is { IsEmpty: true }) dug++;
        digging = wanted.Where(cell => cell is { Exists: true, IsFullBlock: true }).Cast<Cell?>().FirstOrDefault();
        if (digging is { } target) InputFeed.MoveMouse(Camera.Main!.WorldToScreen(target.Center));
        Hands.Set(GameAction.Dig, digging is not null);
    }

    void Change(Cell cell)
    {
        var tiles = TileManager.Instance;
        if (!cell.Exists) return;
        if (!cell.IsEmpty)
        {
            if (tiles.CanDigTile(cell.I, cell.J)) tiles.DigTile(cell.I, cell.J);
            return;
        }
        for (int fall = 0; fall < Reach && cell.Below is { Exists: true, IsEmpty: true }; fall++) cell = cell.Below;
        tiles.PlaceTile(cell.I, cell.J, Built[chance.Next(Built.Length)]);
    }
}
