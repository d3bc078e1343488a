using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Plays a sound when something happens to its node.</summary>
public sealed class UISound : Behaviour
{
    public enum Trigger { OnClick, OnDown, OnEnter, OnExit, OnUp, OnEnable, OnDisable }

    public string soundName = "";
    public Trigger trigger;
    public float volume = 1;

    protected override void OnStart()
    {
        if (trigger is Trigger.OnEnable or Trigger.OnDisable) return;
        var pointer = EventTriggerListener.Get(Object);
        pointer.onClick += _ => PlayOn(Trigger.OnClick);
        pointer.onDown += _ => PlayOn(Trigger.OnDown);
        pointer.onEnter += _ => PlayOn(Trigger.OnEnter);
        pointer.onExit += _ => PlayOn(Trigger.OnExit);
        pointer.onUp += _ => PlayOn(Trigger.OnUp);
    }

    protected override void OnEnable() => PlayOn(Trigger.OnEnable);

    protected override void OnDisable() => PlayOn(Trigger.OnDisable);

    void PlayOn(Trigger happened)
    {
        if (happened == trigger && (Enabled || happened == Trigger.OnDisable)) SoundFacade.Instance.PlaySound(soundName, volume);
    }
}
