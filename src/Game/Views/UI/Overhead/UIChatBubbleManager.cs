using Engine.Scene;

namespace Thornveil;

/// <summary>The layer of the HUD on which what players say stands over their heads, one bubble for each speaker.</summary>
public sealed class UIChatBubbleManager : Behaviour
{
    static UIChatBubbleManager? Instance =>
        Facade.Instance.ViewCore.GetActiveView<SceneMain>()?.skin.GetInChildren<UIChatBubbleManager>();

    /// <param name="playerUnitId">0 is the local player.</param>
    public static void Show(uint playerUnitId, string? content)
    {
        if (string.IsNullOrWhiteSpace(content)) return;
        if (Instance is { } layer) layer.Add(playerUnitId, content.Trim());
        else Debug.LogWarning("[UIChatBubbleManager] Show 失败：管理器未创建（SceneMain 可能未就绪）");
    }

    public static void EnsureOnTransform(SceneObject parent)
    {
        if (parent.GetInChildren<UIChatBubbleManager>() is null)
            Overhead.Make<UIChatBubbleManager>("UI Chat Bubble Area", parent);
    }

    void Add(uint playerUnitId, string content)
    {
        foreach (var bubble in Object.AllInChildren<UIChatBubble>())
            if (bubble.PlayerID == playerUnitId) bubble.Hide();
        Overhead.Make<UIChatBubble>("UI Chat Bubble", Object).Show(playerUnitId, content);
    }
}
