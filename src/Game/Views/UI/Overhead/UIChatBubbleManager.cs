using Engine.Interface;
using Engine.Scene;

namespace Thornveil;

/// <summary>The layer of the HUD on which what players say stands over their heads, one bubble for each speaker.</summary>
public sealed class UIChatBubbleManager : Behaviour
{
    const string Area = "UI Chat Bubble Area";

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
        if (parent.GetInChildren<UIChatBubbleManager>() is not null) return;
        if (Overhead.Make<UIChatBubbleManager>(Area, parent) is not null) return;
        new SceneObject(Area, parent).Box().Stretch().Object.Add<UIChatBubbleManager>();
        Debug.LogWarning("[UIChatBubbleManager] 未找到 Area 预制体，已创建空节点");
    }

    void Add(uint playerUnitId, string content)
    {
        foreach (var bubble in Object.AllInChildren<UIChatBubble>())
            if (bubble.PlayerID == playerUnitId) bubble.Hide();
        if (Overhead.Make<UIChatBubble>("UI Chat Bubble", Object) is { } said) said.Show(playerUnitId, content);
        else Debug.LogError("[UIChatBubbleManager] 无法加载 Resources/Thornveil/UI/UI Chat Bubble");
    }
}
