namespace Thornveil.Scenarios;

sealed class RoamStep()
    : Step("roam N frames|seconds", "fly the camera to and fro over the world, digging, building and zooming on the way")
{
    const float ColumnsAFrame = 0.25f, Dive = 30, ColumnsADive = 23;
    const int FramesAChange = 3, FramesAZoom = 200, Reach = 24;

    /// <summary>
    /// Earth, torch, platform, sand, fireplace, chest, crafting table, bed: every way in which a tile is shown.
    /// </summary>
    static readonly int[] Built = [10000, 180001, 100000, 140000, 200023, 50000, 60000, 170000];

    public override void Play(Words words, ScenarioPlayer player)
    {
        var (tiles, chance) = (TileManager.Instance, new Random(1));
        ref var camera = ref LookStep.TakeCamera();
        float start = camera.Value.X, width = tiles.Width - 1;
        for (int frame = 0, frames = words.Duration(); frame < frames; frame++)
        {
            float way = start + frame * ColumnsAFrame, column = width - Math.Abs(way % (2 * width) - width);
            camera.XY = new(column, TileManager.groundHeightArray[(int)column] - Dive * (1 - MathF.Cos(way / ColumnsADive)) / 2);
            if (frame % FramesAZoom == 0) RenderManager.Instance.ViewScale = 0.6f + chance.NextSingle();
            if (frame % FramesAChange == 0)
                Change(tiles, tiles.Grid.At(camera.XY).Offset(chance.Next(-Reach, Reach) / 2, chance.Next(-Reach, Reach)),
                    Built[chance.Next(Built.Length)]);
            player.Frames(1);
        }
    }

    static void Change(TileManager tiles, Cell cell, int tileId)
    {
        if (!cell.Exists) return;
        if (!cell.IsEmpty)
        {
            if (tiles.CanDigTile(cell.I, cell.J)) tiles.DigTile(cell.I, cell.J);
            return;
        }
        for (int fall = 0; fall < Reach && cell.Below is { Exists: true, IsEmpty: true }; fall++) cell = cell.Below;
        tiles.PlaceTile(cell.I, cell.J, tileId);
    }
}
