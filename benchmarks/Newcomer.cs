using System.Buffers.Binary;
using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Thornveil;
using Thornveil.Scenarios;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;
using static ThornveilCreatureComponent.CreatureAIStateType;

namespace Benchmarks;

/// <summary>
/// Somebody in a new world on 普通. He plays with keys and mouse, eats nothing, and strikes only at those who are after him and
/// at the alpacas whose wool he wants.
/// </summary>
sealed class Newcomer : IDisposable
{
    public const int WoodenSword = 50000000, IronSword = 50000004;

    const int FramesASecond = 32, FramesAClick = 16;
    const byte Difficulty = 2;
    const int WhiteWool = 40000010, SkeletonsPage = 18;

    /// <summary>A wooden one does not last a bad night.</summary>
    const int Swords = 2;

    const float SwordReach = 1.3f, Alert = 2.6f, Bowshot = 16;

    /// <summary>Columns from the stone of recall. On so short an errand he does not go further.</summary>
    const float HuntingGround = 60, Stroll = 30;

    const int ColumnsAhead = 2, HighestAim = 3;

    readonly ScratchApp app = new();
    readonly HeldActions hands = new();
    readonly Vector2 stone;
    readonly bool hasSword;
    int frame, strollingTo = 1;
    bool wasDead;

    public Newcomer(uint seed, int? sword)
    {
        ScratchApp.EnterAsInPlay("newcomer", seed);
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = Difficulty };
        stone = Entities.Get<Position>(Me).XY;
        hasSword = sword is not null;
        if (sword is not { } itemId) return;
        int whole = InventoryReceive.ResolveRewardItemCount(itemId, count: 1);
        for (int piece = 0; piece < Swords; piece++) Bag.PickItem(itemId, whole);
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == itemId));
    }

    /// <summary>One name for each of his deaths.</summary>
    public List<string> Killers { get; } = [];

    public static bool HasHisSkeletons => QuestTaskProxy.Instance.lastModel is { completed: true };

    public static int Wool => Bag.GetItemCount(WhiteWool);

    static EntityManager Entities => World.Default!.Entities;
    static ItemProxy Bag => ItemProxy.Instance;
    static Entity Me => UnitManager.Instance.GetLocalPlayer();
    static Rect Body => Entities.UnitBox(Me);

    public void Dispose() => app.Dispose();

    /// <summary>He comes back to it from every death.</summary>
    public void StayAtTheStone(int seconds)
    {
        for (int left = seconds * FramesASecond; left > 0; left--)
        {
            if (hasSword) Strike(Attacker());
            Step();
        }
    }

    /// <summary>Until the notebook's page about them is done or the time is up. He goes to meet whoever is after him.</summary>
    public void HuntSkeletons(int maxSeconds)
    {
        byte[] page = new byte[QuestTaskProxy.RecordSize];
        BinaryPrimitives.WriteInt32BigEndian(page, SkeletonsPage);
        QuestTaskProxy.Instance.Read(page);
        for (int left = maxSeconds * FramesASecond; left > 0 && !HasHisSkeletons; left--)
        {
            var foe = Attacker(Bowshot);
            Strike(foe);
            WalkTo(foe?.Center.X ?? stone.X, near: SwordReach);
            Step();
        }
    }

    /// <summary>Until he has this much or dies, or the time is up.</summary>
    public void CutWool(int count, int maxSeconds)
    {
        for (int left = maxSeconds * FramesASecond; left > 0 && Wool < count && Killers.Count == 0; left--)
        {
            var attacker = Attacker();
            var prey = attacker ?? Nearest(IsWhiteAlpaca);
            Strike(prey);
            if (attacker is null && WoolOnTheGround() is { } wool) WalkTo(wool.X, near: 0.2f);
            else if (prey is { } animal) WalkTo(animal.Center.X, near: (SwordReach + animal.Width) / 2);
            else StrollAbout();
            Step();
        }
    }

    void Step()
    {
        App.Step(1.0 / FramesASecond);
        frame++;
        bool isDead = Entities.Has<UnitDieComponent>(Me);
        if (isDead && !wasDead) Killers.Add(Killer());
        wasDead = isDead;
    }

    static string Killer()
    {
        var source = Entities.Get<PlayerLastDamageSourceComponent>(Me);
        return source.attackerUnitId == 0 ? "nobody" : WildlifeBench.NameOf(UnitType.CREATURE + source.attackerKind);
    }

    void StrollAbout()
    {
        float goal = stone.X + strollingTo * Stroll;
        if (MathF.Abs(Body.Center.X - goal) < 2) strollingTo = -strollingTo;
        WalkTo(goal, near: 1);
    }

    /// <summary>He jumps over what is in his way, and swims up where he has fallen in.</summary>
    void WalkTo(float column, float near)
    {
        float way = column - Body.Center.X;
        int side = MathF.Abs(way) <= near ? 0 : MathF.Sign(way);
        var feet = TileManager.Instance.Grid.At(new(Body.Center.X, Body.Bottom + 0.5f));
        bool isBlocked = false;
        for (int step = 1; step <= ColumnsAhead && side != 0; step++)
            isBlocked |= feet.Offset(0, side * step).IsFullBlock || feet.Offset(1, side * step).IsFullBlock;

        hands.Set(GameAction.Left, side < 0);
        hands.Set(GameAction.Right, side > 0);
        hands.Set(GameAction.Up, (isBlocked || feet.Water > 0) && IsBetweenClicks);
    }

    /// <summary>Over a tree that stands behind he points higher, or he would fell it.</summary>
    void Strike(Rect? foe)
    {
        bool isInReach = foe?.Touches(Body.Grow(SwordReach)) == true;
        if (isInReach)
        {
            var way = foe!.Value.Center - Body.Center;
            var point = Body.Center + way / MathF.Max(1, way.Length() / SwordReach);
            for (int rows = 0; rows < HighestAim && !TileManager.Instance.Grid.At(point).IsEmpty; rows++) point.Y++;
            InputFeed.MoveMouse(Camera.Main!.WorldToScreen(point));
        }
        hands.Set(GameAction.Dig, isInReach && IsBetweenClicks);
    }

    /// <summary>A held button would go on digging, and a held key jumps once.</summary>
    bool IsBetweenClicks => frame % FramesAClick != 0;

    static Rect? Attacker(float range = Alert) => Nearest(creature =>
        Entities.UnitBox(creature).Touches(Body.Grow(range))
        && World.Default!.GetSystem<CreatureScene>().Find(creature) is { State: PositiveAttack or PassiveAttack } foe
        && foe.Target == Me);

    bool IsWhiteAlpaca(Entity creature) =>
        Entities.UnitIndex(creature) == CreatureIDConst.ALPACA && IsNearTheStone(Entities.UnitBox(creature));

    bool IsNearTheStone(Rect unit) => MathF.Abs(unit.Center.X - stone.X) < HuntingGround;

    static Rect? Nearest(Func<Entity, bool> test) => Closest(Entities.Query().All<CreatureUnitComponent, Position>().ToList()
        .Where(creature => Entities.GetOrDefault<CreatureInfomationComponent>(creature).hp > 0 && test(creature)));

    Vector2? WoolOnTheGround() => Closest(Entities.Query().All<ItemUnitComponent, Position>().ToList()
        .Where(pile => Entities.Get<ItemUnitComponent>(pile) is { itemId: WhiteWool, count: > 0 }
            && IsNearTheStone(Entities.UnitBox(pile))))?.Center;

    static Rect? Closest(IEnumerable<Entity> units) => units.Select(unit => (Rect?)Entities.UnitBox(unit))
        .MinBy(box => Vector2.Distance(box!.Value.Center, Body.Center));
}
