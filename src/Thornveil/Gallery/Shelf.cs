using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.Gallery;

/// <summary>Lays out things of one size in rows, each with its name below it, and zooms so that all are seen.</summary>
sealed class Shelf
{
    const float CaptionShare = 0.04f;

    readonly SceneObject root;
    readonly Vector2 cell, firstFoot;
    readonly int columns;
    readonly float captionHeight;
    int filled;

    public Shelf(SceneObject root, int count, Vector2 size)
    {
        this.root = root;
        columns = Enumerable.Range(1, count).MinBy(tried => HeightOfView(tried, count, size));
        int rows = (count + columns - 1) / columns;
        captionHeight = HeightOfView(columns, count, size) * CaptionShare;
        cell = size + new Vector2(0, captionHeight);
        firstFoot = new((1 - columns) * cell.X / 2, rows * cell.Y / 2 - size.Y);
        Camera.Main!.OrthographicSize = HeightOfView(columns, count, cell) / 2;
    }

    /// <summary>An object on the floor in the middle of the next place.</summary>
    public SceneObject Next(string name)
    {
        var foot = firstFoot + cell * new Vector2(filled % columns, -(filled / columns));
        filled++;
        new SceneObject("caption", root) { LocalPosition = new(foot.X, foot.Y - captionHeight / 2, 0) }
            .Add(new WorldText { Text = name, FontSize = captionHeight / 2 });
        return new(name, root) { LocalPosition = new(foot, 0) };
    }

    static float HeightOfView(int columns, int count, Vector2 cell) =>
        Math.Max((count + columns - 1) / columns * cell.Y, columns * cell.X / Screen.Aspect);
}
