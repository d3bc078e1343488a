using System.Xml.Linq;
using Engine.Interface;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>What a timeline does to one node.</summary>
sealed class NodeKeys(XElement source)
{
    readonly Keys? position = Curve(source, "pos"), size = Curve(source, "size"), scale = Curve(source, "scale");
    readonly Keys? alpha = Curve(source, "alpha"), turn = Curve(source, "turn");
    readonly Steps<bool>? active =
        source.Read("active", text => Steps<bool>.Parse(text.Replace(' ', ';'), SettingValues.Switch), null);

    public string Path { get; } = source.Required("node");

    public void Apply(SceneObject node, float time)
    {
        if (active is not null) node.Active = active.At(time, node.Active);
        if (scale is not null) node.LocalScale = scale.At(time);
        if (turn is not null) node.LocalRotation = turn.At(time).X;
        if (size is not null) node.Box().SizeDelta = size.At(time);
        if (alpha is not null) node.GetOrAdd<OpacityGroup>().Alpha = alpha.At(time).X;
        if (position is null) return;
        if (node.Get<LayoutBox>() is { } box) box.AnchoredPosition = position.At(time);
        else node.LocalPosition = new(position.At(time), node.LocalPosition.Z);
    }

    static Keys? Curve(XElement source, string word) => source.Read(word, Keys.Parse, null);
}
