using Engine.Scene;

namespace Engine.Interface;

/// <summary>Makes the objects of a skin and gives them the behaviours their attributes ask for. This file: the tree.</summary>
sealed partial class SkinBuilder(Theme theme)
{
    static readonly string[] PointerTags = ["[CLK]", "[OnClick]", "[Drag]"];

    readonly ComponentReader components = new();

    public SceneObject Build(SkinNode skin, string name)
    {
        var template = SceneObject.CreateTemplate(name);
        Fill(template, skin, parent: null);
        components.Finish();
        return template;
    }

    void Fill(SceneObject node, SkinNode skin, SkinNode? parent)
    {
        node.Layer = (int)skin.Number("layer", node.Parent?.Layer ?? Canvas.OrdinaryLayer);
        node.Active = skin.Switch("active", otherwise: true);
        node.LocalScale = skin.Pair("scale", otherwise: 1);
        node.LocalRotation = skin.Number("turn");
        Place(node.Box(), skin, parent);

        if (LayoutOf(skin) is { } layout) AddLayout(node, skin, layout);
        if (skin.Kind == "raw" && !skin.Has("sprite")) Tint(node.Add<TextureImage>(), skin, "white");
        else if (skin.Kind == "image" || skin.Has("sprite") || (skin.Has("color") && !HasWords(skin))) AddImage(node, skin);
        if (HasWords(skin)) AddLabel(node, skin);
        if (skin.Has("alpha")) node.Add<OpacityGroup>().Alpha = skin.Number("alpha");
        if (skin.Has("mask")) node.Add<Mask>().Shape = skin.Choice<MaskShape>("mask");

        foreach (var component in skin.Components) components.Add(node, component.ToElement(), component.Source);
        AddTouch(node, skin);
        foreach (var child in skin.Children) Fill(new(child.Name, node), child, skin);
    }

    static bool HasWords(SkinNode skin) => skin.Kind == "text" || skin.Has("text");

    static void AddTouch(SceneObject node, SkinNode skin)
    {
        bool isWanted = PointerTags.Any(skin.Name.Contains) || node.Get<IPointerHandler>() is not null;
        if (!skin.Switch("touch", otherwise: isWanted)) return;
        var graphic = node.Get<Graphic>() ?? node.Add<TouchArea>();
        graphic.TakesPointers = true;
        graphic.TouchMargin = skin["touch"] is null or "yes" ? 0 : skin.Number("touch");
    }
}
