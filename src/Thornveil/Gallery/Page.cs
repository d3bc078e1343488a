using Engine.Graphics;
using Engine.Scene;

namespace Thornveil.Gallery;

/// <summary>
/// One screen of the gallery. It is built in a freshly started engine, and nothing of it outlives the next page.
/// </summary>
/// <param name="Name">Also the name of its picture; a slash makes a folder.</param>
/// <param name="Build">Gets an empty object. The camera shows the origin, 64 pixels per unit at the design size.</param>
public sealed record Page(string Name, Action<SceneObject> Build)
{
    /// <summary>How long it runs before its picture is taken.</summary>
    public float Seconds { get; init; }

    public Color Background { get; init; } = Color.Parse("#5E6E92");

    /// <summary>A page that only draws.</summary>
    public static Page Drawn(string name, Action<Batch> draw) => new(name, root => root.Add(new Sketch(draw)));

    sealed class Sketch(Action<Batch> draw) : Renderer
    {
        protected override void Draw(Batch batch) => draw(batch);
    }
}

/// <summary>The pages of one subject. A class that implements this is found automatically.</summary>
public interface IPages
{
    IEnumerable<Page> All { get; }
}
