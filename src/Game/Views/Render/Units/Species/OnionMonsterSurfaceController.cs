using Engine.Graphics;
using Engine.Time;
using ThornveilCreatureSystem;
using static Thornveil.CreatureFigure;

namespace Thornveil;

/// <summary>Flings a vine with a hook at its end, and holds it for as long as somebody hangs on it.</summary>
public sealed class OnionMonsterSurfaceController : CreatureSurfaceController
{
    /// <summary>Seconds into the clip of the throw: the hook leaves the hand, and it has seized its victim or missed.</summary>
    const float Thrown = 0.3f, Landed = 0.45f;

    const float SecondsOfFlight = 0.1f;

    static readonly Vector2 Waist = new(0, 0.7f);

    public HookLine Line => field ??= Renderer.AddFollower("Hand_Back").Add<HookLine>();

    public override void Dress(EntityManager entities, Entity creature) => Line.PaidOut = 0;

    public override void Follow(EntityManager entities, Entity creature)
    {
        bool hasHook = entities.TryGet(creature, out OnionMonsterHookAttackComponent hook);
        if (hasHook) Line.End = hook.hookPos + Waist;

        bool pulls = !OnionHook.VictimOf(entities, creature).IsNone;
        bool throws = hasHook && ActAnimation == AnimationType.Skill_1 && Clips[ActTrack] is { Time: > Thrown and < Landed };
        Line.PaidOut = Scalar.MoveTowards(Line.PaidOut, pulls || throws ? 1 : 0, Clock.Delta / SecondsOfFlight);
    }
}

/// <summary>A vine from its object towards a point of the world.</summary>
public sealed class HookLine : Renderer
{
    const float LinkLength = 0.5f;

    public Vector2 End { get; set; }

    /// <summary>The share of the way that the hook has flown; at 0 nothing is drawn.</summary>
    public float PaidOut { get; set; }

    Sprite Link => field ??= Sprite.Load("figures/onion/Vine");
    Sprite Hook => field ??= Sprite.Load("figures/onion/Hook");

    /// <summary>Over the one who hangs on it.</summary>
    public override SortKey SortKey => new(GameLayers.PLAYER_LAYER - 1);

    protected override void Draw(Batch batch)
    {
        if (PaidOut == 0) return;
        var hand = Object.LocalToWorld.Translation;
        var way = (End - hand) * PaidOut;
        var along = Matrix3x2.CreateRotation(MathF.Atan2(way.Y, way.X)) * Matrix3x2.CreateTranslation(hand);

        for (float x = way.Length() - LinkLength; x > 0; x -= LinkLength) Put(Link, x);
        Put(Hook, way.Length());

        void Put(Sprite piece, float x) => batch.Add(piece, Rect.FromCenter(new(x, 0), piece.SizeInUnits), along, Color.White);
    }
}
