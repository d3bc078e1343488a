using ThornveilBuffSystem;

namespace ThornveilPlayerSystem;

/// <summary>One way to cast. An object serves one magic, for as long as that is selected.</summary>
abstract class Casting
{
    const float ShortestGatherTime = 0.1f;

    public ItemMagicModel Magic { get; private set; } = null!;

    /// <summary>It begins at once and needs no holding, so a click or a flick of the stick is enough.</summary>
    public virtual bool IsInstant => false;

    public virtual CastRefusal Refusal => this switch
    {
        { Magic.ItemCount: <= 0 } => CastRefusal.NoCharges,
        { Magic.CurCD: > 0 } => CastRefusal.Cooldown,
        _ => Caster.CanPay(Row.MpCost) ? CastRefusal.None : CastRefusal.NoMana,
    };

    protected Caster Caster { get; private set; } = null!;

    /// <summary>A cast has begun, and has neither been finished nor broken off.</summary>
    protected bool IsUnderWay { get; private set; }

    protected MagicData Row => Magic.MagicData;
    protected BulletData BulletRow => ConfigManager.Instance.BulletDataMap[Row.BulletId];
    protected EntityManager Entities => Caster.Entities;
    protected CastBullets Bullets => Caster.Bullets;
    protected float Delta => Caster.World.Time.Delta;

    protected bool IsHeld => Caster.GatherTimer > 0;
    protected bool IsReady => Refusal is CastRefusal.None or CastRefusal.NoMana;

    /// <summary>What most casts need in order to begin.</summary>
    protected bool MayBegin => IsHeld && Refusal == CastRefusal.None && Caster.GatherTimer >= Row.CastTime;

    /// <summary>Seconds for which the stick has been held beyond the cast time.</summary>
    protected float Gathered => Caster.GatherTimer - Row.CastTime;

    /// <summary>For the modes that cannot be instant.</summary>
    protected float MinimumGatherTime => MathF.Max(Row.GatherTime, ShortestGatherTime);

    protected virtual bool SoundLoops => false;

    public Casting For(Caster caster, ItemMagicModel magic)
    {
        Caster = caster;
        Magic = magic;
        return this;
    }

    /// <summary>One frame; true when something is being cast in it. A cast that stops unfinished is broken off.</summary>
    public bool Advance()
    {
        bool isActive = Cast();
        if (isActive) Bullets.FireIfRequested(Row, Delta);
        else BreakOff();
        return isActive;
    }

    /// <summary>Also when another item is selected, or the caster dies.</summary>
    public void BreakOff()
    {
        if (IsUnderWay) OnBrokenOff();
        IsUnderWay = false;
        Bullets.EndAfter(Row.BulletDestroyDelay);
    }

    protected abstract bool Cast();

    protected virtual void OnBrokenOff() => Caster.Show.Stop();

    protected void Begin() => IsUnderWay = true;

    protected void BeginWithCastFX()
    {
        Begin();
        Caster.Show.Start(Row, SoundLoops);
    }

    /// <summary>Uses a charge and starts the cooldown. Holding on begins the next cast from nothing.</summary>
    protected void Finish()
    {
        IsUnderWay = false;
        Magic.OnUse();
        StartCooldown();
        if (SoundLoops) Caster.Show.StopSound();
        Caster.Show.Complete(Row);
        Caster.GatherTimer = 0;
    }

    protected void StartCooldown() => ItemProxy.Instance.SetCurCD(Magic.ItemId);

    protected void GrantBuffsToCaster()
    {
        foreach (var (buffId, level, seconds) in Row.Buffs)
            Caster.World.GetSystem<BuffDelayCreateSystem>().AddBuffToUnit(Caster.Player, (uint)buffId, level, seconds);
    }
}
