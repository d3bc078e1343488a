namespace ThornveilCreatureSystem;

/// <summary>It runs from the killer of a herd mate until its avoid timer has run out.</summary>
public record struct BisonEscapeComponent(Entity threatEntity) : IComponent;

/// <summary>Whoever hurts a bison has the whole herd against him; whoever kills one puts it to flight.</summary>
public static class BisonHerd
{
    const float FlightSeconds = 10;

    public static void Rally(Creature me, Entity attacker, float dealt)
    {
        me.AddThreat(attacker);
        foreach (var mate in me.Scene.Acting)
        {
            if (mate.Row.Id != me.Row.Id || mate.Entity == me.Entity || mate.Timers.avoidTimer > 0) continue;
            if (me.Vitals.hp > 0) mate.AddThreat(attacker);
            else Scare(mate, attacker);
        }
    }

    public static void Stampede(Creature me)
    {
        if (!me.TryGet(out BisonEscapeComponent flight)) return;
        if (me.Timers.avoidTimer <= 0)
        {
            me.Remove<BisonEscapeComponent>();
            me.Threats.Clear();
        }
        else if (me.State != CreatureAIStateType.PositiveEscape) me.MindOnly(flight.threatEntity, -Creature.FreshThreat);
    }

    static void Scare(Creature mate, Entity killer)
    {
        mate.Add(new BisonEscapeComponent(killer));
        mate.Timers.avoidTimer = FlightSeconds;
    }
}
