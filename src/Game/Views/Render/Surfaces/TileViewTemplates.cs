using System.Xml.Linq;
using Engine.Animation;
using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Builds the templates of plants and furniture from their rows in templates/tile-views.xml and in the tile table.
/// </summary>
public static class TileViewTemplates
{
    public const string Folder = "Thornveil/ABResources/Tile/GameObject/";

    const string Table = "templates/tile-views";

    /// <summary>Over the thing itself, but not over its neighbour to the right.</summary>
    const float JustInFront = -0.00002f;

    /// <summary>In front of whoever sits, lies or is stabled in the thing.</summary>
    const float OverOccupants = -1.7f;

    static readonly (string Ending, float Depth)[] Overlays =
        [("front", OverOccupants), ("set", JustInFront), ("light", JustInFront), ("signs", JustInFront)];

    [Cache] static readonly TextCache<(int Type, int State)> Names = new(tile => $"PF_Tile_{tile.Type}_{tile.State}");

    public static string NameOf(int type, int state) => Names[(type, state)];

    public static void Register() => Assets.Provide(Folder, name =>
        name.Split('_') is ["PF", "Tile", var type, var state] && RowOf($"{type}/{state}") is { } row
            ? Make(row, ConfigManager.Instance.GetTileDataByTypeAndState(int.Parse(type), int.Parse(state)))
            : null);

    static XElement? RowOf(string id) =>
        Assets.Load<XDocument>(Table)?.Root!.Elements().FirstOrDefault(row => (string?)row.Attribute("id") == id);

    static SceneObject Make(XElement row, TileData tile)
    {
        var template = SceneObject.CreateTemplate(NameOf(tile.Type, tile.State));
        float middle = tile.OccupationData is { } cells ? (cells.MinJ + cells.MaxJ + 1) / 2f : 0.5f;
        var body = new SceneObject("Body", template)
        {
            Layer = RenderLayers.Tile_Back,
            LocalPosition = new(middle, tile.OccupationData?.MinI ?? 0, 0),
        };

        string picture = (string?)row.Attribute("picture") ?? "";
        if ((string?)row.Attribute("rig") is { } rig) body.Add(new FigureRenderer { Rig = Rigs.Content[rig], Key = picture });
        else AddPictures(body, $"furniture/{picture}");

        var components = new ComponentReader();
        foreach (var element in row.Elements())
        {
            if (ComponentReader.IsComponent(element)) components.Add(template, element);
            else TemplateFile.AddNode(body, element, components);
        }
        components.Finish();
        template.GetOrAdd<SurfaceBase>();
        return template;
    }

    /// <summary>The picture, and as children named after their endings those that belong over it.</summary>
    static void AddPictures(SceneObject body, string path)
    {
        Stand(Sprite.Load(path), body, new());
        foreach (var (ending, depth) in Overlays)
            if (Assets.Find<Sprite>($"{path}-{ending}") is { } overlay)
                Stand(overlay, new(ending, body) { Layer = body.Layer, LocalPosition = new(0, 0, depth) }, new Overlay());
    }

    static void Stand(Sprite sprite, SceneObject node, SpriteRenderer renderer)
    {
        renderer.Sprite = sprite;
        renderer.Pivot = new(0.5f, (float)ThingLook.FootMargin / sprite.Height);
        node.Add(renderer);
    }

    /// <summary>In the dark, whoever it covers does not shine through it.</summary>
    sealed class Overlay : SpriteRenderer
    {
        static readonly Material Shade = new("sprite", Blend.Erase);

        public Overlay() => Stages = DrawStage.Matter | DrawStage.OwnLight;

        protected override void Draw(Batch batch)
        {
            if (batch.Stage == DrawStage.OwnLight) batch.Use(Shade);
            base.Draw(batch);
        }
    }
}
