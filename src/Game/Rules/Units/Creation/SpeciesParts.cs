using static Thornveil.CreatureIDConst;

namespace ThornveilUnitSystem;

/// <summary>The components that only some species have. Most new ones need none.</summary>
static class SpeciesParts
{
    const uint HeadSalt = 62, BodySalt = 79, LegSalt = 93, WeaponSalt = 115;
    const int Varieties = 3;
    const float ArmedShare = 0.35f;
    const float SecondsToRise = 2;

    public static void Add(UnitBuilder unit, CreatureBlob blob)
    {
        var (onCall, riseTime, endY) = blob.IsRising ? ((byte)1, SecondsToRise, unit.Record.unitPos.Y) : default;
        var mount = new MountableCreatureComponent(isSaddled: blob.SaddleId != 0 ? 1 : 0, blob.SaddleId, Entity.None);
        bool wearsDarkSaddle = blob.SaddleId == ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE;

        _ = unit.UnitIndex switch
        {
            ALPACA => unit.With<AlpacaUnitComponent>().With(mount).WithIf<DarkAlpacaAppearanceComponent>(wearsDarkSaddle),
            BROWNALPACA => unit.With<AlpacaUnitComponent>().With(mount),
            ICE_ALPACA => unit.With<IceAlpacaUnitComponent>().With(mount).With<BuffFrostCpt>(),
            LAVA_ALPACA => unit.With<LavaAlpacaUnitComponent>().With(mount).With<BuffBurnCpt>(),
            STONE_ALPACA => unit.With<StoneAlpacaUnitComponent>().With(mount),
            FLY_ALPACA => unit.With<FlyAlpacaUnitComponent>().With(mount),
            OSTRICH => unit.With<OstrichUnitComponent>(),
            BOAR => unit.With<BoarUnitComponent>(),
            BISON => unit.With<BisonUnitComponent>(),

            ANGORA => unit.With<AngoraUnitComponent>().With<FollowGiantAngoraComponent>(),
            FORTUNE_BROCADE_RABBIT => unit.With<FortuneBrocadeRabbitUnitComponent>().With<FollowGiantAngoraComponent>(),
            GIANTANGORA => unit.With<GiantAngoraUnitComponent>(),
            HERMITCRAB => unit.With<HermitCrabUnitComponent>(),
            GIANT_HERMITCRAB => unit.With<GiantHermitCrabUnitComponent>(),
            FROG => unit.With<FrogUnitComponent>(),
            GIANT_FROG => unit.With<GiantFrogUnitComponent>(),

            SLIME or SLIME_FIRE or SLIME_ICE => unit.With<SlimeUnitComponent>(),
            ANCIENT_SLIME => unit.With<AncientSlimeUnitComponent>(),
            ANCIENT_SLIME_ICE => unit.With<AncientSlimeIceUnitComponent>(),
            ANCIENT_SLIME_LAVA => unit.With<AncientSlimeLavaUnitComponent>(),
            GREEDYCHEST => unit.With<GreedyChestUnitComponent>(),
            ICE_CHEST => unit.With<IceChestUnitComponent>().With<BuffFrostCpt>(),
            STONE_CHEST => unit.With<StoneChestUnitComponent>(),
            LAVA_CHEST => unit.With<LavaChestUnitComponent>().With<BuffBurnCpt>(),

            HYENA => unit.With<HyenaUnitComponent>(),
            SPIDER => unit.With<SpiderUnitComponent>(),
            ONIONMONSTER => unit.With<OnionMonsterUnitComponent>(),
            DARK_ALPACA_RIDER => unit.With<DarkAlpacaRiderUnitComponent>(),
            TREESPIRIT => unit.With(new TreeSpiritUnitComponent((byte)(1 + Variety(HeadSalt)), HasWeapon())),

            HAWK => unit.With<HawkUnitComponent>(),
            GIANT_HAWK => unit.With<GiantHawkUnitComponent>(),
            FALCON => unit.With<FalconUnitComponent>(),
            GIANT_FALCON => unit.With<GiantFalconUnitComponent>(),
            BAT => unit.With<BatUnitComponent>(),
            BEE => unit.With<BeeUnitComponent>(),
            GHOST => unit.With<GhostUnitComponent>(),
            GHOST_WHITE => unit.With<GhostWhiteUnitComponent>(),
            WRAITH => unit.With<WraithUnitComponent>(),
            WRAITH_DARK => unit.With<WraithDarkUnitComponent>(),

            PIRANHA => unit.With<PiranhaUnitComponent>(),
            DRAGONFISH => unit.With<DragonFishUnitComponent>(),
            GIANT_DRAGONFISH => unit.With<GiantDragonFishUnitComponent>(),

            GHOUL or GIANT_GHOUL =>
                unit.With(new GhoulUnitComponent(Variety(HeadSalt), Variety(BodySalt), Variety(LegSalt), onCall, riseTime, endY)),
            SKELETON or GIANT_SKELETON => unit.With(new SkeletonUnitComponent(onCall, riseTime, endY)),
            SKELETON_ARCHER => unit.With(new SkeletonArcherUnitComponent(onCall, riseTime, endY)),
            FORTRESS_GUARDIAN =>
                unit.With(new FortressGuardianComponent { ruinIsUnchecked = blob.RuinIsUnchecked })
                    .With<MapEntityPersistentComponent>().With<CreatureMarkedForeverComponent>(),

            _ => unit,
        };

        byte Variety(uint salt) => (byte)unit.RandomFor(salt).NextInt(Varieties);

        byte HasWeapon() => (byte)(unit.RandomFor(WeaponSalt).NextFloat() < ArmedShare ? 1 : 0);
    }
}
