namespace ThornveilCreatureSystem;

/// <summary>How a species hurts others. What it must remember between frames goes into a component on the creature.</summary>
public abstract record Attack
{
    /// <summary>Buffs make it stronger or weaker.</summary>
    public bool FeelsAttackFactor { get; init; } = true;

    /// <summary>It fights at close quarters: its gait takes it up to its target, until the two touch, and no further.</summary>
    public virtual bool ClosesIn => false;

    /// <summary>The part of its body that must do the touching.</summary>
    public virtual Rect ContactBox(Creature me) => me.Box;

    /// <summary>In every frame, after its hits and stunned or not: the place to land a blow that is on its way.</summary>
    public virtual void Continue(Creature me) { }

    /// <summary>In every frame in which it is not stunned. True keeps it from moving in this one.</summary>
    public abstract bool Begin(Creature me);

    /// <summary>At the end of every frame, in liquid too: the last word on its pose and its speed.</summary>
    public virtual void Finish(Creature me) { }
}
