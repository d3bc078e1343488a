using Engine.Graphics;

namespace Thornveil.MapEditor;

/// <summary>The sheet behind a map; over it the lines between its cells, the selection, and what the tool would change.</summary>
public sealed class MapEditorGridRenderer(MapEditorSession session, MapEditorCanvasInput input) : Renderer
{
    public const float Depth = -250;

    const float LineWidth = 0.02f, SelectionWidth = 0.06f, PreviewWidth = 0.055f;

    static readonly Color Table = Color.Parse("#16212A"), Sheet = Color.Parse("#3A5F85");
    static readonly Color Line = Color.Parse("#DCEBF546"), Selection = Color.Parse("#28DCD246");
    static readonly Color Erasing = Color.Parse("#FF783C78"), Valid = Color.Parse("#46E18278");
    static readonly Color Invalid = Color.Parse("#FF4B4B8C");

    protected override void OnCreate() => Stages = DrawStage.Backdrop | DrawStage.Glow;

    protected override void Draw(Batch batch)
    {
        if (session.Document is not { } document) return;
        if (batch.Stage == DrawStage.Backdrop)
        {
            batch.Fill(batch.View, Table);
            batch.Fill(new(0, 0, document.Width, document.Height), Sheet);
        }
        else if (session.State == MapEditorSessionState.Editing)
        {
            DrawLines(batch, document);
            DrawFrames(batch, input.Tools);
        }
    }

    static float PixelOf(Batch batch) => batch.View.Height / batch.TargetSize.Y;

    static void DrawLines(Batch batch, MapDocument document)
    {
        var size = new Vector2(document.Width, document.Height);
        var first = Vector2.Clamp(Vector2.Truncate(batch.View.Min) - Vector2.One, Vector2.Zero, size);
        var last = Vector2.Clamp(Vector2.Truncate(batch.View.Max) + Vector2.One, Vector2.Zero, size);

        // A line thinner than a pixel would come and go, so it is drawn a pixel wide and that much fainter.
        float width = Math.Max(LineWidth, PixelOf(batch));
        var color = Line.WithAlpha(Line.A * LineWidth / width);
        for (float x = first.X; x <= last.X; x++) batch.Fill(new(x - width / 2, first.Y, width, last.Y - first.Y), color);
        for (float y = first.Y; y <= last.Y; y++) batch.Fill(new(first.X, y - width / 2, last.X - first.X, width), color);
    }

    void DrawFrames(Batch batch, MapEditorTools tools)
    {
        if (tools.Selection is { } selection) DrawFrame(batch, selection.Area, SelectionWidth, Selection);
        if (input.HoveredCell is not { } hovered) return;
        if (tools.SpanTo(hovered) is { } span) DrawFrame(batch, span.Area, SelectionWidth, Valid);
        foreach (var (cell, isValid) in tools.BuildPlacementPreview(hovered))
        {
            var color = isValid ? Valid : Invalid;
            if (tools.Tool == MapEditorToolKind.Erase) color = Erasing;
            DrawFrame(batch, new(cell.J, cell.I, 1, 1), PreviewWidth, color);
        }
    }

    static void DrawFrame(Batch batch, Rect area, float width, Color color)
    {
        width = Math.Max(width, 2 * PixelOf(batch));
        batch.Fill(new(area.Left, area.Bottom, area.Width, width), color);
        batch.Fill(new(area.Left, area.Top - width, area.Width, width), color);
        batch.Fill(new(area.Left, area.Bottom, width, area.Height), color);
        batch.Fill(new(area.Right - width, area.Bottom, width, area.Height), color);
    }
}
