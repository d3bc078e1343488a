using System.Xml.Linq;
using Engine.Audio;
using Engine.Resources;
using Engine.Scene;
using Vesk.Framework;

namespace CheckContent;

/// <summary>Every skin loads with its pictures, and every entry of the view registry leads to what it names.</summary>
sealed class ViewRules : IFileRules
{
    static readonly string[] Switches =
        ["alphaFadeIn", "alphaFadeOut", "isUI", "adaptiveScreen", "overlayScene", "tag", "dragOut"];

    /// <summary>Only their buttons give an answer: closed by a touch outside, they would tell nobody.</summary>
    static readonly string[] Questions = ["PanelAlertLeftOk", "PanelAlertLargeLeftOK"];

    public void Check(Inspection content)
    {
        foreach (string skin in Inspection.NamesIn("interface/skins", ".xml"))
            content.Load($"interface/skins/{skin}.xml", () => Assets.Load<SceneObject>($"UI/{skin}"));

        var lists = Assets.Load<XDocument>(ResourcePaths.ViewRegistry)?.Root?.Elements().Take(2).ToList() ?? [];
        var names = new HashSet<string>();
        var scenes = lists.Take(1).Elements().Attributes("csName").Select(name => name.Value);
        foreach (var entry in lists.Elements())
            content.Load(ResourcePaths.ViewRegistry, () =>
            {
                var view = new ViewAttri(entry, isScene: entry.Parent == lists[0]);
                content.Require(names.Add(view.name), entry, $"{view.name} is listed twice");
                content.Require(view.backScenes?.All(scenes.Contains) != false, entry, "\"backScenes\" must name scenes");
                CheckNumbers(content, entry, view);
                CheckResources(content, entry, view);
            });
    }

    static void CheckNumbers(Inspection content, XElement entry, ViewAttri view)
    {
        foreach (string name in Switches)
            content.Require(entry.Attribute(name)?.Value is null or "0" or "1", entry, $"\"{name}\" is 0 or 1");
        content.Require(view.layerIndex is >= 0 and < ViewLayers.LAYER_COUNT, entry, "there is no such layer");
        content.Require(Enum.IsDefined(view.cacheType), entry, "there is no such kind of cache");
        content.Require(Enum.IsDefined(view.bgStyle), entry, "there is no such background");
        content.Require(view.showStyle >= 0 && Enum.IsDefined(view.showStyle), entry, "there is no such way to appear");
        content.Require(view.hideStyle >= 0 && Enum.IsDefined(view.hideStyle), entry, "there is no such way to disappear");
        content.Require(!Questions.Contains(view.name) || view.bgStyle is not (BgStyle.None_Close or BgStyle.BlackAlpha_Close),
            entry, "a touch beside this question would close it without an answer");
    }

    static void CheckResources(Inspection content, XElement entry, ViewAttri view)
    {
        content.Require(view.resPath is { } skin && Assets.Find<SceneObject>(skin) is not null, entry,
            $"there is no skin \"{view.resPath}\"");
        foreach (string? sound in new[] { view.music, view.openSound, view.closeSound })
            content.Require(string.IsNullOrEmpty(sound) || Assets.Find<SoundFile>(sound) is not null, entry,
                $"there is no sound \"{sound}\"");
    }
}
