using System.Globalization;
using System.Xml.Linq;

namespace Vesk.Framework;

/// <summary>What becomes of a view after it is hidden. The two kinds for bundles destroy it like <see cref="NoCache"/>.</summary>
public enum ViewCacheType { NoCache, CacheView, CacheAsset, CacheAB, CacheView_ClearOnGC }

public enum BgStyle { None, None_Modal, None_Close, BlackAlpha_Modal = 4, BlackAlpha_Close, Blur_Modal = 7, Blur_Close }

public enum ShowStyle
{
    Undefined = -1, Empty, Popup, MoveFromUp, MoveFromDown, MoveFromLeft, MoveFromRight,
    MoveFromUp_EASE_OUT = 12, MoveFromDown_EASE_OUT, MoveFromLeft_EASE_OUT, MoveFromRight_EASE_OUT, Special,
}

/// <summary>Each has the number of the <see cref="ShowStyle"/> that it undoes.</summary>
public enum HideStyle
{
    Undefined = -1, Empty, Popdown, MoveToUp, MoveToDown, MoveToLeft, MoveToRight,
    MoveToUp_EASE_OUT = 12, MoveToDown_EASE_OUT, MoveToLeft_EASE_OUT, MoveToRight_EASE_OUT, Special,
}

/// <summary>What Esc does to a panel: it closes, leaves the key to what lies below, or stays and swallows it.</summary>
public enum EscapeRule { Close, Pass, Hold }

/// <summary>One entry of the view registry: all that the view system knows about a view.</summary>
public sealed class ViewAttri
{
    public readonly bool isScene;
    public readonly string? csName, luaName;

    /// <summary>Where the skin lies: in a bundle, or else at the resource path.</summary>
    public readonly string? abName, assetName, resPath;

    public readonly BgStyle bgStyle;
    public readonly ShowStyle showStyle;
    public readonly HideStyle hideStyle;
    public readonly int layerIndex;
    public readonly ViewCacheType cacheType;
    public readonly bool alphaFadeIn, alphaFadeOut;

    /// <summary>Stays when all panels are hidden, unless such panels are meant too.</summary>
    public readonly bool isUI;

    /// <summary>Unless the entry says otherwise, a panel that stays passes the key on and any other closes.</summary>
    public readonly EscapeRule escape;

    /// <summary>The skin's root covers the canvas.</summary>
    public readonly bool adaptiveScreen;

    /// <summary>A panel that hides the scene while it is shown.</summary>
    public readonly bool overlayScene;

    /// <summary>Null leaves the music alone; the empty text stops it.</summary>
    public readonly string? music;
    public readonly float musicLoopInterval;
    public readonly string? openSound, closeSound;

    /// <summary>The depth and the sorting orders it takes in its layer; 0 for the usual.</summary>
    public readonly float zSpace;
    public readonly int sortingOrderSpace;

    /// <summary>The scenes this one may go back to.</summary>
    public readonly string[]? backScenes;

    /// <summary>The frame rate while it is shown; 0 for no change.</summary>
    public readonly int fps;

    /// <summary>Whether the tags in the names of the skin's nodes are bound.</summary>
    public readonly bool tag;

    /// <summary>The skin may be dragged beyond the canvas.</summary>
    public readonly bool dragOut;

    /// <exception cref="ContentException">An attribute is missing or malformed.</exception>
    public ViewAttri(XElement entry, bool isScene)
    {
        this.isScene = isScene;
        csName = Filled("csName");
        luaName = csName is null ? Required("luaName") : null;
        if (Text("ab") is null) resPath = Required("res");
        else if (Required("ab").Split('|') is [var bundle, var asset, ..]) (abName, assetName) = (bundle, asset);
        else throw new ContentException(entry, "\"ab\" must be written \"bundle|asset\".");

        bgStyle = (BgStyle)Number<int>("bgStyle");
        showStyle = (ShowStyle)Number<int>("showStyle");
        layerIndex = Number<int>("layerIndex");
        cacheType = (ViewCacheType)Number<int>("cache");
        hideStyle = (HideStyle)Number<int>("hideStyle", (int)showStyle);
        alphaFadeIn = Text("alphaFadeIn") is null or "1";
        alphaFadeOut = Text("alphaFadeOut") is { } fade ? fade == "1" : alphaFadeIn;
        isUI = Text("isUI") == "1";
        escape = Text("escape") switch
        {
            null => isUI ? EscapeRule.Pass : EscapeRule.Close,
            "pass" => EscapeRule.Pass,
            "hold" => EscapeRule.Hold,
            _ => throw new ContentException(entry, "\"escape\" is \"pass\" or \"hold\"."),
        };
        adaptiveScreen = Text("adaptiveScreen") == "1";
        overlayScene = Text("overlayScene") == "1";
        music = Text("music");
        musicLoopInterval = Number<float>("musicLoopInterval", 0);
        openSound = Text("openSound");
        closeSound = Text("closeSound");
        zSpace = Number<float>("zSpace", 0);
        sortingOrderSpace = Number<int>("sortingOrderSpace", 0);
        backScenes = Filled("backScenes")?.Split('|');
        fps = Filled("fps") is null ? 0 : Number<int>("fps");
        tag = Filled("tag") is null or "1";
        dragOut = Text("dragOut") == "1";

        string? Text(string key) => entry.Attribute(key)?.Value;
        string? Filled(string key) => Text(key) is { Length: > 0 } text ? text : null;
        string Required(string key) => Text(key) ?? throw new ContentException(entry, $"The view lacks \"{key}\".");

        T Number<T>(string key, T? whenAbsent = null) where T : struct, IParsable<T>
        {
            if (Text(key) is null && whenAbsent is { } usual) return usual;
            if (T.TryParse(Required(key), CultureInfo.InvariantCulture, out var number)) return number;
            throw new ContentException(entry, $"\"{key}\" is not a number.");
        }
    }

    public string name => csName ?? luaName!;

    /// <summary>Driven by a script, for which this game has no host: such a view waits in its first state.</summary>
    public bool isLua => luaName is not null;

    public bool cache => cacheType is ViewCacheType.CacheView or ViewCacheType.CacheView_ClearOnGC;
}
