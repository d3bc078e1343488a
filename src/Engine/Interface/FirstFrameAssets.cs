using System.Xml.Linq;
using Engine.Graphics;
using Engine.Resources;
using Engine.Text;

namespace Engine.Interface;

/// <summary>
/// What the first frame would otherwise wait for: the font, the interface's shader, a page of the atlas, and the pictures
/// that are wider than the screen. Once this is made, it touches nothing that a game being built on another thread does.
/// </summary>
public sealed class FirstFrameAssets
{
    readonly Shader shader = Shader.Named("interface");
    readonly Texture atlas = Sprite.White.Texture;
    readonly List<Texture> wideTextures = [];

    /// <summary>Begins what needs no window, on other threads.</summary>
    public FirstFrameAssets(string skin)
    {
        Font.Prepare();
        var wide = WidePicturesOf(skin).ToList();
        if (wide is []) return;

        // Fresh memory costs more than the decoding, so they take turns with one buffer.
        var scratch = GC.AllocateUninitializedArray<PackedColor>(wide.Max(each => each.Sprite.Width * each.Sprite.Height));
        var previous = Task.CompletedTask;
        foreach (var (file, sprite) in wide)
        {
            var draft = previous.ContinueWith(_ => Pixels.LoadHalved(file, sprite.Width, sprite.Height, scratch));
            wideTextures.Add(sprite.BeginWith(draft));
            previous = draft;
        }
    }

    /// <summary>Needs a window.</summary>
    public void Upload()
    {
        shader.TryCompile();
        atlas.BindAsItIs(unit: 0);
        foreach (var texture in wideTextures) texture.Bind(unit: 0);
    }

    /// <summary>What is missing is passed over here, and reported when the view is made.</summary>
    static IEnumerable<(string File, Sprite Sprite)> WidePicturesOf(string skin)
    {
        string skinFile = ContentFolder.PathOf($"{Theme.Folder}skins/{skin}.xml");
        if (!File.Exists(skinFile)) yield break;
        foreach (string name in XmlFile.Load(skinFile).Descendants().Attributes("sprite").Select(name => name.Value).Distinct())
        {
            string file = ContentFolder.PathOf($"{Theme.Folder}{name}.png");
            if (File.Exists(file) && Sprite.FromFile(file) is { Width: > 2 * Screen.DesignWidth } sprite)
                yield return (file, sprite);
        }
    }
}
