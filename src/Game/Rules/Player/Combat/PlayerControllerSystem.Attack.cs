namespace ThornveilPlayerSystem;

// Swings and shots. A weapon that shoots does so while the stick is dragged; a tap still swings it.
public sealed partial class PlayerControllerSystem
{
    const float StaffDragThresholdSq = 0.0004f;

    /// <summary>For this long after a shot or a spell no mana comes back.</summary>
    internal const float PlayerMpRegenCdAfterSpend = 8;

    /// <summary>The arm points at something this far away, so that it lies parallel to the shot.</summary>
    internal const float AimDistance = 20;

    internal const float LifeBranchSwingHeal = 15;

    const int LifeBranchHealEffectId = 24;
    const float LifeBranchEffectSeconds = 0.35f;

    /// <summary>He aims with a staff, and nothing comes out.</summary>
    public bool StaffLacksMana { get; private set; }

    static bool IsStaffRangedAiming(EquipmentData weapon, InputManager hub) =>
        weapon.BulletId > 0 && hub.AttackPointerDown && hub.AttackVector.LengthSquared() >= StaffDragThresholdSq;

    void Attack(Entity player, InputManager hub)
    {
        var weapon = World.GetSystem<PlayerDataSystem>().Weapon;
        var intent = IntentOf(hub, Entities.Get<PlayerSpineComponent>(player).faceLeft);
        if (IsStaffRangedAiming(weapon, hub))
        {
            var way = StaffWeaponBulletUtil.WayOf(Entities, player, hub.PointedAt, intent.Attack);
            FireStaffProjectileIfEligible(player, weapon, Vector2.Normalize(way));
        }
        else if (intent.Swings && Entities.Get<PlayerTimerComponent>(player).attackTimer == 0)
            Swing(player, weapon, intent.Attack);
    }

    void FireStaffProjectileIfEligible(Entity player, EquipmentData weapon, Vector2 way)
    {
        Reach(player, ArmAction.shoot_pointTo, StaffWeaponBulletUtil.ShoulderOf(Entities, player) + way * AimDistance);

        ref var timers = ref Entities.Get<PlayerTimerComponent>(player);
        ref var vitals = ref Entities.Get<PlayerInfomationComponent>(player);
        float cost = Entities.Has<UnitInvincibleComponent>(player) ? 0 : weapon.StaffMpCost;
        StaffLacksMana = vitals.mp < cost;
        if (timers.attackTimer > 0 || StaffLacksMana) return;

        timers.attackTimer += ConfigManager.Instance.BulletDataMap[weapon.BulletId].AttackCD;
        vitals.mp -= cost;
        Entities.Get<PlayerMpregenTimerCpt>(player).mpregenTimer = PlayerMpRegenCdAfterSpend;
        StaffWeaponBulletUtil.SpawnMagicBullet(Entities, weapon.BulletId, way, player);
    }

    void Swing(Entity player, EquipmentData weapon, Vector2 way)
    {
        var row = ConfigManager.Instance.PlayerData;
        var feet = Entities.Get<Position>(player).XY;
        float weaponCd = ConfigManager.Instance.ItemDataMap[weapon.Id].CD;
        Entities.Get<PlayerTimerComponent>(player).attackTimer += weaponCd > 0 ? weaponCd : row.AttackCD;
        Reach(player, ArmAction.attack, feet + way);

        // The life branch wears with every swing, other weapons only when they hit.
        bool heals = weapon.Id == EquipmentData.LifeBranchId;
        if (heals) ApplyLifeBranchSwingHeal(player);

        var pivot = feet + new Vector2(0, Entities.UnitBox(player).Height / 2);
        var ahead = new Vector2(way.X < 0 ? -1 : 1, 0) * row.AttackRectSize / 2;
        Commands.Add(player, new UnitAttackRectComponent
        {
            attackerUnitId = Entities.Get<UnitIDComponent>(player).id,
            attackerEntity = player,
            damageType = DamageType.Physical,
            targetType = TargetType.All,
            damage = Entities.Get<PlayerInfomationComponent>(player).atk * Entities.Get<UnitAttackFactorCpt>(player).value,
            force = row.AttackForce,
            stunTime = row.StunTime,
            attackRect = Rect.FromCenter(pivot + ahead, row.AttackRectSize),
            attackRectPivot = pivot,
            useWeapon = !heals,
        });
        Commands.Create(new WeaponWhooseAudioCreateCpt(feet));
    }

    void ApplyLifeBranchSwingHeal(Entity player)
    {
        Commands.Create(new UseWeaponEquipmentCpt());
        ref var vitals = ref Entities.Get<PlayerInfomationComponent>(player);
        if (vitals.hp >= vitals.hpMax) return;

        vitals.hp = MathF.Min(vitals.hp + LifeBranchSwingHeal, vitals.hpMax);
        Commands.Create(new EffectCreateEvent
        {
            effectId = LifeBranchHealEffectId,
            pos = Entities.Get<Position>(player).Value,
            stopTimeOverride = LifeBranchEffectSeconds,
        });
    }

    void Reach(Entity player, ArmAction action, Vector2 target)
    {
        ref var figure = ref Entities.Get<PlayerSpineComponent>(player);
        figure.curArmAction = action;
        figure.touchWorldPos = target;
    }
}
