using System.Xml.Linq;
using Engine.Graphics;
using Engine.Interface;
using Engine.Resources;

namespace Thornveil.Gallery;

/// <summary>Every skin, filled with its sample and over what it lies on in the game. A skin may have several samples.</summary>
sealed class SkinPages : IPages
{
    public IEnumerable<Page> All =>
        NamesIn("skins").Union(NamesIn("samples")).Order(StringComparer.Ordinal).Select(name => new Page($"skins/{name}", _ =>
        {
            Assets.Provide<Sprite>($"{Theme.Folder}sample/", StandIn);
            Show(name, Startup.CreateCanvas(), layer: Canvas.OrdinaryLayer);
        }));

    /// <summary>A landscape in place of the world.</summary>
    public static void ShowLandscape(Canvas canvas) => SkinFile.Parse("<skin><dawn/></skin>").Instantiate(canvas.Object);

    /// <summary>Returns the layer for whatever comes on top.</summary>
    static int Show(string name, Canvas canvas, int layer)
    {
        var sample = Assets.Find<XDocument>($"{Theme.Folder}samples/{name}")?.Root ?? new("sample");
        string behind = (string?)sample.Attribute("behind") ?? "world";
        string skinName = (string?)sample.Attribute("skin") ?? name;
        if (behind == "world") ShowLandscape(canvas);
        else if (behind != "none") layer = Show(behind, canvas, layer);

        string? veil = (string?)sample.Attribute("veil");
        if (veil == "blur")
        {
            canvas.Blur = 1;
            layer = Canvas.AboveBlurLayer;
        }
        if (veil is "blur" or "dark")
            SkinFile.Parse($"<skin color='{(veil == "dark" ? "#000000 60%" : "#1E1030 45%")}'/>").Instantiate(canvas.Object)
                .Layer = layer;

        var skin = SkinFile.Read(Assets.Load<XDocument>($"{Theme.Folder}skins/{skinName}")!.Root!);
        Sample.Apply(sample, skin);
        SkinFile.Build(skin, skinName).Instantiate(canvas.Object).Layer = layer;
        return layer;
    }

    static IEnumerable<string> NamesIn(string folder) =>
        from file in Directory.EnumerateFiles(ContentFolder.PathOf(Theme.Folder + folder))
        where XmlFile.Load(file).Root!.Name.LocalName is "skin" or "sample"
        select Path.GetFileNameWithoutExtension(file);

    /// <summary>For what code draws in the game: a map, the editor's cells, a person.</summary>
    static Sprite StandIn(string name) => name switch
    {
        "map" => Sprite.Load("ground/stone"),
        "cells" => new(name, new Pixels(8, 8)),
        _ => Pictures.Named("people"),
    };
}
