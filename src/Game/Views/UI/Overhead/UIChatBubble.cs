using Engine.Interface;
using Engine.Scene;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// One thing said. It follows the speaker's head until its time is up or he has been gone for a while, and shows only while he
/// is in sight.
/// </summary>
public sealed class UIChatBubble : Behaviour
{
    const float LongestAbsence = 2;

    /// <summary>Around the words.</summary>
    static readonly Vector2 Margin = new(24, 14);

    /// <summary>From the head, in cells.</summary>
    public Vector2 posOffset = new(0, 1);

    public float displayTime = 4, fontSize = 28;
    public Vector2 minSize = new(70, 48), maxSize = new(220, 100);

    float displayTimer, missingPlayerTime;

    /// <summary>The speaker's unit id; 0 is the local player.</summary>
    public uint PlayerID { get; private set; }

    public void Show(uint playerId, string content)
    {
        PlayerID = playerId;
        var label = Object.Find("Text")!.Get<Label>()!;
        label.FontSize = fontSize;
        ShowWords(label, FilterHelper.FilterWords(content, 1, false));
        Object.Box().Size = Vector2.Clamp(label.Measure(maxSize.X - Margin.X) + Margin, minSize, maxSize);
        Object.Get<UITweenAlpha>()!.ForceIn();
        Object.Get<UITweenScale>()!.ForceIn();
        FollowSpeaker();
        SoundFacade.Instance.PlaySound("Thornveil/Audio/UI/UI_Chat_Bubble_1");
    }

    public void Hide()
    {
        Enabled = false;
        Object.Get<UITweenAlpha>()!.Out();
    }

    protected override void OnLateUpdate()
    {
        missingPlayerTime = FollowSpeaker() ? 0 : missingPlayerTime + Clock.Delta;
        displayTimer += Clock.Delta;
        if (displayTimer >= displayTime || missingPlayerTime >= LongestAbsence) Hide();
    }

    /// <summary>False while he is out of sight. Left where it is, his bubble would stand over somebody else.</summary>
    bool FollowSpeaker()
    {
        var head = SpeakersHead();
        if (head is { } place) Overhead.Place(Object, place + posOffset);
        foreach (var part in Object.Children) part.Active = head is not null;
        return head is not null;
    }

    /// <summary>The console has all that was said; the bubble has its beginning, and says so.</summary>
    void ShowWords(Label label, string words)
    {
        var space = maxSize - Margin;
        label.Text = words;
        for (int length = words.Length - 1; label.Measure(space.X).Y > space.Y; length--) label.Text = words[..length] + "…";
    }

    Vector2? SpeakersHead()
    {
        var units = UnitManager.Instance;
        var speaker = PlayerID == 0 ? units.GetLocalPlayerSurfaceController()?.Object : units.GetGameObject(PlayerID);
        var figure = speaker?.GetInChildren<PlayerSurfaceController>();
        return (figure?.SteadyHead ?? speaker?.Position.AsVector2()) + new Vector2(0, figure?.Bubbles.Height ?? 0);
    }
}
