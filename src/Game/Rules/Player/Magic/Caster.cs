using Engine.Physics;

namespace ThornveilPlayerSystem;

/// <summary>The local player as his spells see him: where he aims, how long he has held the stick, and his mana.</summary>
sealed class Caster
{
    /// <summary>How far from the shoulder a spell leaves a hand that holds no weapon.</summary>
    const float ArmLength = 0.7f;

    const float SmallestAimSquared = 0.000001f;

    public Caster(World world, Entity player)
    {
        World = world;
        Player = player;
        Bullets = new(this);
        Show = new(world, player);
    }

    public World World { get; }
    public Entity Player { get; }
    public EntityManager Entities => World.Entities;
    public uint UnitId => Entities.Get<UnitIDComponent>(Player).id;
    public CastBullets Bullets { get; }
    public CastShow Show { get; }

    /// <summary>Seconds for which the stick has been held since the last cast; 0 means a release.</summary>
    public float GatherTimer { get; set; }

    /// <summary>Of length 1. After a release it is the way that he last aimed.</summary>
    public Vector2 Direction { get; private set; } = Vector2.UnitX;

    public float Angle => new Velocity(Direction).Degrees;

    /// <summary>The point under the mouse; a thumb gives only a way.</summary>
    public Vector2? PointedAt { get; private set; }

    public Vector2 Feet => Entities.Get<Position>(Player).XY;
    public Vector2 Shoulder => StaffWeaponBulletUtil.ShoulderOf(Entities, Player);

    /// <summary>Where his spells leave, even without a weapon.</summary>
    public Vector2 WeaponTip => StaffWeaponBulletUtil.MuzzleOf(
        Entities, Player, StaffWeaponBulletUtil.TipAlong(Entities, Player, Direction) ?? Shoulder + Direction * ArmLength);

    /// <summary>The cell of his feet, even when he rests a hair below it.</summary>
    public Cell Cell => TileManager.Instance.Grid.At(CurrentWorld.WorldPosToSpawnTileMap(Feet));

    bool IsInvincible => Entities.Has<UnitInvincibleComponent>(Player);

    public void AimWith(InputManager hub)
    {
        PointedAt = hub.PointedAt;
        var way = StaffWeaponBulletUtil.WayOf(Entities, Player, PointedAt, hub.ItemVector);
        if (way.LengthSquared() > SmallestAimSquared) Direction = Vector2.Normalize(way);
    }

    public bool CanPay(float mana) => IsInvincible || Entities.Get<PlayerInfomationComponent>(Player).mp >= mana;

    public void Pay(float mana, bool holdsRegeneration = true)
    {
        if (!IsInvincible) Entities.Get<PlayerInfomationComponent>(Player).mp -= mana;
        if (holdsRegeneration) Entities.Add(Player, new PlayerMpregenTimerCpt(PlayerControllerSystem.PlayerMpRegenCdAfterSpend));
    }
}
