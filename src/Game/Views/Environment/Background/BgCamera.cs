using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// How the far things that hang below its object are seen. They have units of their own, as large as tiles at the usual
/// zoom, with 0, 0 in the middle of the picture; zooming does not reach them.
/// </summary>
public sealed class BgCamera : Behaviour
{
    const float ViewHeight = 17;

    /// <summary>The camera's row on the plains, and the climb at which the land has sunk halfway.</summary>
    const float PlainsRow = 302, HalfwayClimb = 50;

    const float HorizonOnThePlains = -1.2f, HorizonSink = 3.5f;

    /// <summary>Above the horizon: sun and moon rise between the far mountains, and stay in the picture.</summary>
    const float ArcFoot = 4, ArcTop = 5.9f;

    /// <summary>Of the picture: a rising sun is not cut by its edge.</summary>
    const float ArcWidth = 0.85f;

    /// <summary>The column and row from which it looks.</summary>
    public Vector2 Eye { get; set; } = new(0, PlainsRow);

    /// <summary>The lands that are shown; two while one fades into the other.</summary>
    public List<Landscape> Landscapes { get; } = [];

    public static Rect View => Rect.FromCenter(Vector2.Zero, new Vector2(Screen.Aspect, 1) * ViewHeight);

    /// <summary>0 on the plains. It nears 1 and never gets there, so that land is seen from any height.</summary>
    public float Altitude => (Eye.Y - PlainsRow) / (MathF.Abs(Eye.Y - PlainsRow) + HalfwayClimb);

    public float Horizon => HorizonOnThePlains - Altitude * HorizonSink;

    /// <summary>Below this height the land hides all of the sky.</summary>
    public float Skyline
    {
        get
        {
            float lowest = Landscapes.Count == 0 ? View.Bottom : View.Top;
            foreach (var land in Landscapes) lowest = Math.Min(lowest, land.HiddenBelow(float.MaxValue, this));
            return lowest;
        }
    }

    /// <summary>From the arcs of <see cref="Planets"/> into the view. Steep at the ends, so that a sunrise moves.</summary>
    public Vector2 PlaceOnArc(Vector2 arc) =>
        new(arc.X * View.Right * ArcWidth, float.Lerp(Horizon + ArcFoot, ArcTop, arc.Y * (2 - arc.Y)));
}

/// <summary>Something far, drawn in the view of the <see cref="BgCamera"/> above it. Its object's z is its distance.</summary>
public abstract class BackdropRenderer : Renderer
{
    protected BackdropRenderer() => Stages = DrawStage.Backdrop;

    /// <summary>Its name in the shader folder "backdrop".</summary>
    public string Shader { get; set; } = "";

    protected sealed override void Draw(Batch batch)
    {
        if (Object.GetInParents<BgCamera>() is not { } camera) return;
        var world = batch.View;
        Values.Set("distance", Object.LocalPosition.Z).Set("horizon", camera.Horizon).Set("seconds", (float)Clock.Elapsed);
        batch.Use(Material ??= new($"backdrop/{Shader}"), Values);
        batch.SetView(BgCamera.View);
        Draw(batch, camera);
        batch.SetView(world);
    }

    protected abstract void Draw(Batch batch, BgCamera camera);

    protected static Texture? LoadRepeating(string? path, Sampling sampling)
    {
        var texture = path is null ? null : Assets.Load<Texture>(path);
        texture?.Sampling = sampling;
        return texture;
    }
}
