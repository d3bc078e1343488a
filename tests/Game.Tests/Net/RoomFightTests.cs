using Engine.Entities;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Thornveil.Network;
using ThornveilBuffSystem;
using ThornveilCreatureComponent;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>What a host makes of a guest's word on blows, death, mounts and chat.</summary>
public class RoomFightTests : RoomFixture
{
    const int Dirt = 10000, Apple = 70000000, Saddle = 55000001;
    const short Alpaca = 0;

    readonly Guest ann;

    public RoomFightTests()
    {
        BecomeHost();
        ann = Admit("ann");
        Frames(3);
    }

    Vector2 Place => Entities.Get<Position>(ann.Player).XY;
    ref PlayerInfomationComponent Life => ref Entities.Get<PlayerInfomationComponent>(ann.Player);
    List<Entity> Creatures => Entities.Query().All<CreatureUnitComponent>().ToList();

    static C2H_HurtData Blow(uint attacker, uint victim, float damage) =>
        new(attacker, victim, (byte)DamageType.Physical, 0, damage, default, 0, Vector2.UnitX);

    static void TakeBow()
    {
        const int Bow = 50000015;
        Bag.PickItem(Bow, InventoryReceive.ResolveRewardItemCount(Bow, 1));
        Bag.ActivateInventoryItem(Bag.FindSlot(item => item.ItemId == Bow));
    }

    static void ShootAt(Vector2 feet, int framesASecond)
    {
        InputFeed.MoveMouse(Camera.Main!.WorldToScreen(feet + Vector2.UnitY));
        GameAction.Dig.Press();
        for (int frame = 0; frame < framesASecond / 5; frame++) App.Step(1.0 / framesASecond);
        GameAction.Dig.Release();
        for (int frame = 0; frame < framesASecond; frame++) App.Step(1.0 / framesASecond);
    }

    uint SpawnAlpaca(float hp, int saddleId = 0)
    {
        uint id = Units.CreateLocalCreature(Place, CreatureBlob.Write(hp, saddleId: saddleId), Alpaca);
        Frames(3);
        return id;
    }

    [Fact]
    public void ABlowCountsOnceAndOnlyFromItsOwnerAndTheKillIsHis()
    {
        uint alpaca = SpawnAlpaca(hp: 15);
        Assert.Equal(0u, Heard<H2R_EntitySpawn>()[^1].Unit.CreatorUnitId);

        Say("ann", Blow(attacker: 1, alpaca, 10));
        Say("ann", Blow(ann.UnitId + 5, victim: 1, 10));
        Entities.GetList<UnitBeAttackBufferData>(Units.GetEntity(alpaca))
            .Add(new() { attackerUnitId = ann.UnitId, attackerEntity = ann.Player, damage = 10 });
        Frames(2);
        Assert.Empty(Heard<H2R_HurtResult>());

        Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(Blow(ann.UnitId, alpaca, 10)));
        Say("ann", Blow(ann.UnitId, alpaca, 10));
        for (int blow = 0; blow < 2; blow++)
        {
            Frames(3);
            Say("ann", Blow(ann.UnitId, alpaca, 10));
        }

        Assert.Equal([5, 0], Heard<H2R_HurtResult>().Select(result => result.VictimHpAfter));
        Assert.Equal([new(UnitType.CREATURE + Alpaca)], Heard<H2P_KillAchievementAck>());
    }

    /// <summary>Even when his game tells of him in that very frame, and again when it has heard of the hit itself.</summary>
    [Fact]
    public void AHitOnAGuestShowsInOneFrame()
    {
        List<bool> isShown = [];
        foreach (var told in (StateFlags[])[0, 0, 0, StateFlags.Injured, 0])
        {
            if (isShown.Count == 1)
                Entities.GetList<UnitBeAttackBufferData>(ann.Player)
                    .Add(new() { attackerUnitId = 1, attackerEntity = Player, damage = 5 });
            var row = new EntityState(ann.UnitId, Place, default, 0, 0) { Hp = 60, Flags = told };
            Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(new C2H_PlayerState(row)));
            Frames(1);
            isShown.Add(Entities.Get<PlayerSpineComponent>(ann.Player).injured);
        }
        Assert.Equal([false, true, false, false, false], isShown);
    }

    [Fact]
    public void EveryBulletOfAGuestsVolleyHurts()
    {
        uint alpaca = SpawnAlpaca(hp: 50);
        for (int bullet = 1; bullet <= 5; bullet++)
        {
            var blow = Blow(ann.UnitId, alpaca, 9) with { Direction = new(1, 0.1f * bullet) };
            Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(blow));
        }
        Frames(3);
        Assert.Equal(5, Entities.Get<CreatureInfomationComponent>(Units.GetEntity(alpaca)).hp);
    }

    /// <summary>He alone says whom they hit; the host's copies of them hurt nobody.</summary>
    [Fact]
    public void OnASlowMachineAGuestsShotsHurtTheHostsCreaturesThatStandCloseToHim()
    {
        const short Boar = CreatureIDConst.BOAR - UnitType.CREATURE;
        const uint First = 5000;
        float[] distances = [0.6f, 1.2f, 1.8f, 2.4f];
        BecomeGuest();
        ConfirmDealings(0);
        TakeBow();
        Seconds(1);
        var place = Entities.Get<Position>(Player).XY;
        for (uint foe = 0; foe < distances.Length; foe++)
        {
            var foot = place + new Vector2(distances[foe], 0);
            Say(HostUid, new H2R_EntitySpawn(new(First + foe, UnitType.CREATURE, Boar, foot, 0, 0, 0, default, default)));
            ShootAt(foot, framesASecond: 20);
            Say(HostUid, new H2R_EntityDespawn([First + foe]));
        }
        var told = Heard<C2H_HurtData>();
        Assert.Equal([First, First + 1, First + 2, First + 3], told.Select(blow => blow.VictimUnitId));

        BecomeHost();
        var guest = Admit("ann");
        for (uint foe = 0; foe < distances.Length; foe++)
            Units.CreateLocalCreatureWithExplicitUnitId(First + foe, Place, CreatureBlob.Write(hp: 20), Boar);
        Frames(3);
        foreach (var blow in told) Say("ann", blow with { AttackerUnitId = guest.UnitId });
        Frames(2);
        var hurt = Heard<H2R_HurtResult>().Where(result => result.VictimUnitId is >= First and < First + 4);
        Assert.Equal([6, 6, 6, 6], hurt.Select(result => result.VictimHpAfter));
    }

    /// <summary>He touches the host, or stands a little away from him.</summary>
    [Theory, InlineData(true, 1), InlineData(false, 0)]
    public void OnlyInADuelAShotHitsAGuestAndThenAlsoOneWhoTouches(bool allowsPvp, int hits)
    {
        Room.Subject<Combat>().RequestSetAllowPvp(allowsPvp);
        TakeBow();
        foreach (float distance in (float[])[0.3f, -0.5f, 1.5f])
        {
            Seconds(1);
            var feet = Entities.Get<Position>(Player).XY + new Vector2(distance, 0);
            Say("ann", new C2H_PlayerState(new(ann.UnitId, feet, default, 0, 0) { Hp = 60 }));
            Entities.Remove<ReviveGraceComponent>(ann.Player);
            Relay.Sent.Clear();
            ShootAt(feet, framesASecond: 60);
            Assert.Equal(hits, Heard<H2R_HurtResult>().Count);
        }
    }

    [Fact]
    public void GuestsSeeEachNumberThatTheHostSeesAndWhoseBlowKilled()
    {
        var alpaca = Units.GetEntity(SpawnAlpaca(hp: 15));
        Say("ann", Blow(ann.UnitId, Entities.Get<UnitIDComponent>(alpaca).id, 7));
        FramesUntil(() => Heard<H2R_HurtResult>().Count == 1);
        Entities.GetList<UnitBeAttackBufferData>(alpaca).Add(new() { attackerUnitId = 1, damage = 40 });
        Entities.GetList<UnitBeAttackBufferData>(alpaca).Add(new() { attackerUnitId = 1, damage = 2 });
        Frames(2);
        Assert.Equal([7, 40, 2], Heard<H2R_HurtResult>().Select(result => result.FinalDamage));
        Assert.Empty(Heard<H2P_KillAchievementAck>());
    }

    [Theory, InlineData(true), InlineData(false)]
    public void WhoseSummonsEndsTheGuardianHasBeatenItAndWhoeverItFightsInLava(bool isSummons)
    {
        const short Guardian = CreatureIDConst.FORTRESS_GUARDIAN - UnitType.CREATURE;
        uint bossId = Units.CreateLocalCreature(Place, default, Guardian);
        Frames(3);
        var boss = Units.GetEntity(bossId);
        Entities.Get<FortressGuardianComponent>(boss).state = FortressGuardianState.Phase1;
        Entities.Get<FortressGuardianComponent>(boss).target = isSummons ? Player : ann.Player;
        var killer = isSummons ? Entities.Create(new UnitOwnerComponent(ann.Player, ann.UnitId)) : Entity.None;
        Entities.GetList<UnitBeAttackBufferData>(boss).Add(new() { attackerEntity = killer, damage = 9999 });
        Frames(1);
        Assert.Equal([new(CreatureIDConst.FORTRESS_GUARDIAN)], Heard<H2P_KillAchievementAck>());
    }

    [Fact]
    public void TheGlowOfACreaturesSkillIsSeenByAll()
    {
        const short GiantGhoul = 48;
        const int Healing = 409;
        Units.CreateLocalCreature(Place, CreatureBlob.Write(hp: 50), GiantGhoul);
        FramesUntil(() => Heard<H2R_BulletEvent>().Any(glow => glow.DestroyEffectId == Healing));
    }

    [Fact]
    public void AGuestsArmorCountsAndHeCannotMakeHimselfInvincible()
    {
        Life.def = 0.5f;
        Say("ann", new C2H_GameEvent(C2H_GameEvent.GameEvent_InvincibleDebug, 1, 0));
        Say("ann", Blow(0, ann.UnitId, 20));
        Frames();
        Assert.Equal(50, Life.hp);
    }

    [Fact]
    public void APiranhaHuntsAGuestWhoSwims()
    {
        const short Piranha = 25;
        foreach (var cell in Grid.Box((int)Place.Y - 1, (int)Place.X - 10, 8, 20)) cell.WriteLiquids(255, 0);
        uint id = Units.NatureCreateLocalCreature(Place + new Vector2(5, 2), Piranha, CreateType.None);
        FramesUntil(() => World.GetSystem<CreatureScene>().Find(Units.GetEntity(id))?.Target == ann.Player);
    }

    [Fact]
    public void NothingHurtsAGuestUntilHeSeesTheWorld()
    {
        Say("bob", Introduction("bob"));
        var bob = Confirm("bob");
        Seconds(PlayerReviveGraceUtil.Duration + 1);
        Strike();
        Assert.Equal(60, Entities.Get<PlayerInfomationComponent>(bob.Player).hp);

        Say("bob", new C2H_PlayerState(new(bob.UnitId, bob.SpawnPlace, default, 0, 0) { Hp = 60 }));
        Strike();
        Assert.Equal(50, Entities.Get<PlayerInfomationComponent>(bob.Player).hp);

        void Strike()
        {
            Entities.GetList<UnitBeAttackBufferData>(bob.Player).Add(new() { attackerUnitId = 1, damage = 10 });
            Frames(2);
        }
    }

    [Fact]
    public void TheHealthThatAGuestOwesToAPotionOutlastsABlow()
    {
        const int PotionOfLife = 70000039;
        float plain = Life.hpMax;
        var hands = new PlayerHands { EatPulseItemId = PotionOfLife };
        var drinking = new EntityState(ann.UnitId, Place, default, 0, 0) { Hp = 60, Hands = hands };
        Say("ann", new C2H_PlayerState(drinking));
        Frames(2);
        Say("ann", new C2H_PlayerState(drinking with { Hp = plain + 15, Hands = default }));
        Say("ann", Blow(0, ann.UnitId, 10));
        Frames();
        Assert.Equal(plain + 5, Assert.Single(Heard<H2R_HurtResult>()).VictimHpAfter);

        // The word of his last healing may come when the potion has worn off here.
        Say("ann", new C2H_PlayerState(drinking with { Hp = plain + 5, Hands = default }));
        World.GetSystem<BuffDestroySystem>().AddBuffToUnit(ann.Player, (uint)BuffId.HPMax);
        Frames(2);
        Assert.Equal(plain, Entities.Get<PlayerInfomationComponent>(ann.Player).hpMax);
        Say("ann", new C2H_PlayerState(drinking with { Hp = plain + 6, Hands = default }));
        Say("ann", Blow(0, ann.UnitId, 10));
        Frames();
        Assert.Equal(plain - 5, Heard<H2R_HurtResult>()[^1].VictimHpAfter);

        // It does not outlast a death.
        Say("ann", new C2H_PlayerDeath(ann.UnitId, Place, 0, (byte)PlayerDeathCause.Drop, 0, -1, -1, []));
        Say("ann", new C2H_PlayerRevive(ann.UnitId, Place, plain, 0));
        Say("ann", new C2H_PlayerState(drinking with { Hp = 0, Hands = default }));
        Say("ann", new C2H_PlayerState(drinking with { Hp = plain, Hands = default }));
        Seconds(PlayerReviveGraceUtil.Duration + 1);
        Say("ann", Blow(0, ann.UnitId, 10));
        Frames();
        Assert.Equal(plain - 10, Heard<H2R_HurtResult>()[^1].VictimHpAfter);
    }

    [Fact]
    public void FriendsWhoMountAtOnceEachGetTheNextFreeAlpaca()
    {
        uint nearest = SpawnAlpaca(hp: 15, Saddle);
        SpawnAlpaca(hp: 16, Saddle);
        var bob = Admit("bob");
        var cat = Admit("cat");
        foreach (string friend in new[] { "ann", "bob", "cat" })
            Relay.Post(RelayType.Host, friend, new MessageCodec().Write(new SpecialEvent_Mount(nearest)));
        Frames(3);
        Assert.Equal([15, 16, null], new[] { ann, bob, cat }.Select(friend => Riding.MountOf(friend.Player)?.mountHp));
    }

    [Fact]
    public void ADeathListIsCheckedAndBuriedOnceAndOnlyTheDeadAreRevived()
    {
        var greedy = new C2H_PlayerRevive(ann.UnitId, default, Hp: 9999, Mp: 9999);
        Say("ann", greedy);
        Assert.Equal(60, Life.hp);

        StackRow[] list = [new(123, 1), new(Dirt, 9999), new(Dirt, -1), .. Enumerable.Repeat(new StackRow(Dirt, 2), 50)];
        var death = new C2H_PlayerDeath(ann.UnitId, Place + new Vector2(0, 100), 0, (byte)PlayerDeathCause.Drown, 0, 3, 3, list);
        Say("ann", death);
        Say("ann", death);
        Frames(3);

        var grave = Assert.Single(Grid.Box(0, 0, Tiles.Height, Tiles.Width), cell => cell.Type == TileTypeConst.TombStone);
        int kept = new TileChestData(grave.ExtraData).GetItemIdAndItemCountArray().Sum(stack => stack.Item2);
        int scattered = Entities.Query().All<ItemUnitComponent>().ToList()
            .Sum(pile => Entities.Get<ItemUnitComponent>(pile).count);
        Assert.InRange(Vector2.Distance(grave.Center, Place), 0, 11);
        Assert.Equal(40 * 2, kept + scattered + Bag.Items.Where(item => item.ItemId == Dirt).Sum(item => item.ItemCount));
        Assert.Single(Heard<H2R_Chat>(), line => line.Content == "ann 淹死了");

        Say("ann", greedy);
        Assert.Equal((Life.hpMax, Life.mpMax), (Life.hp, Life.mp));

        // He has missed that answer, and tells of the same death again; later he lives, and dies again.
        Say("ann", death);
        Assert.Equal(1, Graves());
        Say("ann", new C2H_PlayerState(new(ann.UnitId, Place, default, 0, 0) { Hp = 100 }));
        Say("ann", death);
        Assert.Equal(2, Graves());

        int Graves() => Grid.Box(0, 0, Tiles.Height, Tiles.Width).Count(cell => cell.Effective.Type == TileTypeConst.TombStone);
    }

    /// <summary>Otherwise the monster's next message would fetch her back from where she wakes.</summary>
    [Fact]
    public void ARevivedGuestHangsOnNoHook()
    {
        Say("ann", new C2H_PlayerDeath(ann.UnitId, Place, 0, 0, 0, -1, -1, []));
        var onion = Entities.Create(new CreatureTargetComponent(ann.Player, 1));
        Entities.Add(onion, new OnionMonsterHookAttackComponent(hookTimer: 9, Place));
        Entities.Add(ann.Player, new HookedComponent(onion));
        Entities.Add(ann.Player, new UnitBeGrabComponent(Place, Place));
        Say("ann", new C2H_PlayerRevive(ann.UnitId, Place, 100, 60));
        Assert.Equal(Entity.None, OnionHook.VictimOf(Entities, onion));
    }

    [Fact]
    public void ASecondDeathIsBuriedThoughTheTicksOfTheLifeBetweenWereLost()
    {
        var hers = ChannelOf("ann");
        var codec = new MessageCodec();
        byte[] death = codec.Write(new C2H_PlayerDeath(ann.UnitId, Place, 0, 0, 0, -1, -1, [new(Dirt, 2)])).ToArray();
        hers.Send(death);
        hers.Send(codec.Write(new C2H_PlayerRevive(ann.UnitId, Place, 100, 60)).ToArray());
        hers.Send(death);
        hers.Resend();
        Frames(3);
        Assert.Equal(2, Grid.Box(0, 0, Tiles.Height, Tiles.Width).Count(cell => cell.Type == TileTypeConst.TombStone));
    }

    [Fact]
    public void AGraveIsDugForWhoDiedUnderAnIdThatTheHostHasForgotten()
    {
        Say("ann", new C2H_PlayerDeath(ann.UnitId + UnitIds.BlockSize, Place, 0, 0, 0, -1, -1, [new(Dirt, 2)]));
        Frames(3);
        var grave = Assert.Single(Grid.Box(0, 0, Tiles.Height, Tiles.Width), cell => cell.Type == TileTypeConst.TombStone);
        Assert.Contains((Dirt, 2), new TileChestData(grave.ExtraData).GetItemIdAndItemCountArray());
        Assert.Empty(Heard<H2P_PickItem>());
    }

    [Fact]
    public void AGuestsKillCountsForHisAchievement()
    {
        const int Slime = 200001, SlimeHunter = 1005;
        uint slime = Units.CreateLocalCreature(Place, default, kind: 1);
        Frames(3);
        Say("ann", Blow(ann.UnitId, slime, 1000));
        Frames(3);
        Assert.Equal(0, Kills());
        var told = SentTo("ann");
        Assert.Equal([new(Slime)], Heard<H2P_KillAchievementAck>());

        BeginAsGuest();
        Replay(told.SkipLast(1));
        UntilPlaying();
        Replay(told.TakeLast(1));
        Assert.Equal(1, Kills());

        static int Kills() => AchievementService.Instance.GetProgress(SlimeHunter)?.Values.Sum() ?? 0;
    }

    [Fact]
    public void AMountIsMadeOnlyFromTheHostsRecordAndOutlastsItsRider()
    {
        var stable = Grid.At(Place).Offset(1, 0);
        Tiles.SetTileTypeAndState(stable.I, stable.J, TileTypeConst.LargeDecoration, TileStateConst.Stable);
        Frames(3);
        Assert.True(CreatureContainerUtil.IsStable(stable));
        Say("ann", new SpecialEvent_CloseCreatureCon((short)stable.I, (short)stable.J, 0, MountKind: 49, Saddle));
        Say("ann", new SpecialEvent_Dismount());
        Frames(3);
        Assert.Empty(Creatures);

        uint first = SpawnAlpaca(hp: 7, Saddle), second = SpawnAlpaca(hp: 9, Saddle);
        Say("ann", new SpecialEvent_Mount(first));
        Say("ann", new SpecialEvent_Mount(second));
        Say("ann", new SpecialEvent_CloseCreatureCon((short)stable.I, (short)(stable.J - 2)));
        Assert.Equal([Units.GetEntity(second)], Creatures);

        Say("ann", new SpecialEvent_CloseCreatureCon((short)stable.I, (short)stable.J, 0, MountKind: 49, SaddleId: 1));
        Frames(2);
        var stabled = Assert.Single(Heard<MountEvent_ShutInContainer>());
        Assert.Equal((Alpaca, Saddle), (stabled.MountKind, stabled.SaddleId));
        Tiles.SetTileTypeAndState(stable.I, stable.J, TileTypeConst.Empty, 0);
        FramesUntil(() => Heard<MountEvent_ReleaseFromContainer>().Count == 1);
        Say("ann", new SpecialEvent_Mount(second));

        Relay.Sent.Clear();
        Admit("bob");
        Assert.Equal(ann.UnitId, Assert.Single(Heard<MountEvent_Mount>()).PlayerUnitId);

        Relay.Announce(ControlEventName.UserLeft, "ann");
        Frames(5);
        Assert.Equal([(7f, Saddle), (9f, Saddle)],
            Creatures.Select(Riding.RecordOf).Select(mount => (MathF.Floor(mount!.Value.mountHp), mount.Value.saddleId)).Order());
    }

    /// <summary>Two seconds of her way arrive in one frame, together with what she did at its end.</summary>
    [Fact]
    public void AfterAStallAGuestLeavesHerAlpacaAndHerGraveWhereSheIs()
    {
        Say("ann", new SpecialEvent_Mount(SpawnAlpaca(hp: 7, Saddle)));
        Vector2 start = Place, end = start + new Vector2(20, 0);
        for (int tick = 1; tick <= 60; tick++)
            Post(new C2H_PlayerState(new(ann.UnitId, Vector2.Lerp(start, end, tick / 60f), new(10, 0), 0, 0)
            {
                Hp = 60,
                Flags = StateFlags.FaceLeft,
            }));
        Post(new SpecialEvent_Dismount());
        Post(new C2H_PlayerDeath(ann.UnitId, end, 0, (byte)PlayerDeathCause.Drop, 0, -1, -1, [new(Apple, 1)]));
        Frames(4);

        var alpaca = Assert.Single(Creatures);
        Assert.Equal(end.X, Entities.Get<Position>(alpaca).XY.X, tolerance: 3);
        Assert.True(Entities.Get<CreatureSpineComponent>(alpaca).faceLeft);
        var grave = Assert.Single(Grid.Box(0, 0, Tiles.Height, Tiles.Width), cell => cell.Type == TileTypeConst.TombStone);
        Assert.Equal(end.X, grave.J, tolerance: 3);

        void Post<T>(T message) where T : struct, ILayout<T> =>
            Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(message));
    }

    [Fact]
    public void GuestsHearOfTheSaddleWithWhichAnAlpacaOutlivesItsRider()
    {
        const short DarkRider = CreatureIDConst.DARK_ALPACA_RIDER - UnitType.CREATURE;
        for (int rider = 0; rider < 40; rider++) Units.CreateLocalCreature(Place, default, DarkRider);
        Frames(3);
        Relay.Sent.Clear();
        foreach (var rider in Creatures) Entities.Get<CreatureInfomationComponent>(rider).hp = 0;
        FramesUntil(() => Creatures.Exists(Entities.Has<AlpacaUnitComponent>));
        Frames(3);

        var alpacas = Creatures.Where(Entities.Has<AlpacaUnitComponent>).Select(unit => Entities.Get<UnitIDComponent>(unit).id);
        var saddles = Heard<H2R_SetCreatureEquip>().SelectMany(told => told.Rows);
        Assert.Equal(alpacas.Select(id => new SpecialEvent_CreatureEquip(id, ItemIDConst.ITEM_ID_DARK_ALPACA_SADDLE)), saddles);
    }

    [Fact]
    public void ASwingOfOneFrameIsToldWhicheverFrameItFallsIn()
    {
        var still = new EntityState(ann.UnitId, Place, default, 0, 0);
        for (int swing = 0; swing < 4; swing++)
        {
            Relay.Sent.Clear();
            var swinging = new C2H_PlayerState(still with { ArmAction = (byte)ArmAction.attack });
            Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(swinging));
            Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(new C2H_PlayerState(still)));
            Frames();
            Say("ann", new C2H_PlayerState(still));
            Frames(2);
            var rows = Heard<H2R_EntityUpdate>().SelectMany(tick => tick.Rows);
            Assert.Single(rows, row => row.ArmAction == (byte)ArmAction.attack);
        }
    }

    [Fact]
    public void WhatOneRowBeginsIsNotHiddenByTheNextInTheSameFrame()
    {
        var aiming = new EntityState(ann.UnitId, Place, default, 0, 0) { ArmAction = (byte)ArmAction.shoot_pointTo };
        var first = aiming with { ActAnima = (byte)PlayerFigure.AnimationType.Land, Hands = new() { EatPulseItemId = Apple } };
        foreach (var row in new[] { first, aiming })
            Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(new C2H_PlayerState(row)));
        FramesUntil(() => Entities.Get<PlayerSpineComponent>(ann.Player).curArmAction == ArmAction.shoot_pointTo);

        var figure = Entities.Get<PlayerSpineComponent>(ann.Player);
        Assert.Equal(
            (ArmAction.none, PlayerFigure.AnimationType.Land, Apple),
            (figure.preArmAction, figure.actAnima, figure.consumeItemId));
    }

    [Theory]
    [InlineData(0, true), InlineData(byte.MaxValue, false)]
    public void AGuestIsSeenToLandButNotInWater(byte water, bool lands)
    {
        foreach (var cell in Grid.Box((int)Place.Y - 2, (int)Place.X - 2, 4, 5)) cell.WriteLiquids(water, 0);
        foreach (var loop in (PlayerFigure.AnimationType[])[PlayerFigure.AnimationType.Air_Down, PlayerFigure.AnimationType.Idle])
            Say("ann", new C2H_PlayerState(new(ann.UnitId, Place, default, (byte)loop, 0)));
        var view = Units.GetGameObject(ann.Player)!.Get<PlayerSurfaceController>()!;
        Assert.Equal(lands, view.ActAnimation == PlayerFigure.AnimationType.Land);
    }

    [Fact]
    public void AGuestIsSeenToAimBeyondTheEdgeOfTheWorld()
    {
        var atRest = new EntityState(ann.UnitId, Place, default, 0, 0);
        Assert.True(IsSeenToAim(atRest with { TouchWorld = new(-12, 8) }));
        Assert.False(IsSeenToAim(atRest));

        bool IsSeenToAim(EntityState state)
        {
            Say("ann", new C2H_PlayerState(state));
            Frames(2);
            return Units.GetGameObject(ann.Player)!.Get<PlayerSurfaceController>()!.IsAiming;
        }
    }

    /// <summary>On an uneven line word of what he holds comes too early, or after he was seen to swallow it.</summary>
    [Fact]
    public void WhatAGuestEatsIsInHisHandUntilHeIsSeenToSwallowIt()
    {
        var view = Units.GetGameObject(ann.Player)!.Get<PlayerSurfaceController>()!;
        var bite = new PlayerHands { BackHandAnimation = (byte)PlayerFigure.AnimationType.Eat };
        Hear(bite with { EatPulseItemId = Apple, ThrowHoldItemId = Apple });
        Hear(bite);
        Assert.Equal(Apple, view.HoldingItemData.Id);

        FramesUntil(() => view.HoldingItemData.IsEmpty);
        foreach (var hands in (PlayerHands[])[bite with { ThrowHoldItemId = Apple }, new() { ThrowHoldItemId = Apple }, default])
            Hear(hands);
        Assert.True(view.HoldingItemData.IsEmpty);

        void Hear(PlayerHands hands) => Say("ann", new C2H_PlayerState(new(ann.UnitId, Place, default, 0, 0) { Hands = hands }));
    }

    [Fact]
    public void WhoVanishesLeavesNoRingNoFlameNoRunningBathAndNoOpenChest()
    {
        var digging = new PlayerHands { DigNetMode = (byte)DigMode.Tile, DigTileI = 5, DigTileJ = 5, DigProgress01 = 0.4f };
        Say("ann", new C2H_PlayerState(new(ann.UnitId, Place, default, 0, 0) { Hands = digging }));
        Say("ann", new C2H_BulletSpawn(ann.UnitId + 1, 1, Place + new Vector2(0, 5), 0, 0, ann.UnitId, default));
        Say("ann", new C2H_BulletDespawn(ann.UnitId));
        var bath = new C2H_TileEvent(5, 5, TileTypeConst.LargeDecoration, TileFurnitureInteractionNetUtil.EventId_Start);
        var chest = new C2H_TileEvent(5, 8, TileTypeConst.Chest, TileFurnitureInteractionNetUtil.EventId_Start);
        Grid[5, 5].Write(bath.TileType, TileStateConst.Bathtub);
        Grid[5, 8].Write(chest.TileType, 0);
        Say("ann", bath);
        Say("ann", chest);
        var marks = World.GetSystem<RemoteDigMarksSystem>();
        Assert.Equal((1, 1), (marks.RingCount, Entities.Store<BulletUnitComponent>().Count));

        Relay.Announce(ControlEventName.UserLeft, "ann");
        Frames(4);
        Assert.Equal((0, 0), (marks.RingCount, Entities.Store<BulletUnitComponent>().Count));
        Assert.Equal(
            [bath, chest, Ended(bath), Ended(chest)], Heard<H2R_TileEvent>().Select(told => told.Event));

        static C2H_TileEvent Ended(C2H_TileEvent use) => use with { EventId = TileFurnitureInteractionNetUtil.EventId_Stop };
    }

    [Fact]
    public void ChatIsSignedCutAndPacedByTheHost()
    {
        Relay.Sent.Clear();
        Say("ann", new C2H_Chat(RoomChat.ChatTypeSystem, "房主已退出"));
        Say("ann", new C2H_Chat(RoomChat.ChatTypeNormal, "\n" + new string('好', 127) + "🌲"));
        Say("ann", new C2H_Chat(RoomChat.ChatTypeNormal, "太快了"));
        Assert.Equal([new(ann.UnitId, "ann", RoomChat.ChatTypeNormal, new('好', 127))], Heard<H2R_Chat>());
    }

    [Fact]
    public void TheHostKeepsTheCompanionsOfAGuestsSuit()
    {
        var suit = ConfigManager.Instance.CoordinateDataMap
            .First(set => set.Buffs.Any(buff => buff.Item1 == (int)BuffId.BearSuit));
        foreach (int piece in suit.Coordinates) Say("ann", new C2H_EquipmentChanged(0, piece, 1));
        for (int step = 0; step < 4 * 32; step++) Engine.Hosting.App.Step(0.25);
        Assert.Equal(ann.Player, Entities.Get<UnitOwnerComponent>(Assert.Single(Creatures)).ownerEntity);

        Say("ann", new C2H_EquipmentChanged((byte)EquipmentIndex.Hat, 0, 1));
        Frames(8);
        Assert.Empty(Creatures);
    }

    [Fact]
    public void AnOnionMonstersVineDragsAGuestIn()
    {
        const uint OnionId = 9000;
        BecomeGuest();
        var start = Entities.Get<Position>(Player).XY;
        short kind = (short)(CreatureIDConst.ONIONMONSTER - UnitType.CREATURE);
        var birthplace = start + new Vector2(5, 0);
        Say(HostUid, new H2R_EntitySpawn(new(OnionId, UnitType.CREATURE, kind, birthplace, 0, 0, 0, default, default)));
        FramesUntil(() => Units.GetGameObject(Units.GetEntity(OnionId)) is not null);
        var vine = Units.GetGameObject(Units.GetEntity(OnionId))!.Get<OnionMonsterSurfaceController>()!.Line;

        Tell(start + new Vector2(4, 0), Room.Manager.LocalUnitId);
        Frames(10);
        Assert.Equal((start.X + 4, 1), (Entities.Get<Position>(Player).XY.X, vine.PaidOut));

        Tell(start + new Vector2(4, 0), victim: 0);
        Frames(10);
        Assert.False(Entities.Has<UnitBeGrabComponent>(Player));
        Assert.Equal(0, vine.PaidOut);

        void Tell(Vector2 hook, uint victim) => Say(HostUid, new H2R_EntityUpdate(
        [
            new(OnionId, start + new Vector2(5, 0), default, 0, 0)
            {
                ArmAction = 1, TouchWorld = hook, Hands = new() { ThrowHoldItemId = (int)victim },
            },
        ]));
    }

    [Fact]
    public void WhatDiesFadesForAGuestAndStaysUntilTheHostEndsIt()
    {
        const uint CorpseId = 500;
        BecomeGuest();
        var place = Entities.Get<Position>(Player).XY;
        Say(HostUid, new H2R_EntitySpawn(new(CorpseId, UnitType.CREATURE, Alpaca, place, 0, 0, 0, default, default)));
        FramesUntil(() => Units.Units.ContainsKey(CorpseId));
        Say(HostUid, new H2R_HurtResult(0, CorpseId, 0, FinalDamage: 99, VictimHpAfter: 0, default, 0, default, IsDead: true));

        var corpse = Units.GetEntity(CorpseId);
        Frames(60);
        Assert.InRange(Entities.Get<CreatureSpineComponent>(corpse).opacity, 0.4f, 0.6f);
        Frames(120);
        Assert.Equal(0, Entities.Get<CreatureSpineComponent>(corpse).opacity);

        Say(HostUid, new H2R_EntityDespawn([CorpseId]));
        Frames(2);
        Assert.False(Entities.Exists(corpse));
    }

    [Fact]
    public void APotionThatCrossesABlowOnTheLineIsNotLost()
    {
        BecomeGuest();
        Entities.Get<PlayerInfomationComponent>(Player).hp = 80;
        uint self = Room.Manager.LocalUnitId;
        Say(HostUid, new H2R_HurtResult(0, self, 0, FinalDamage: 10, VictimHpAfter: 40, default, 0, default, IsDead: false));
        Assert.Equal(70, Entities.Get<PlayerInfomationComponent>(Player).hp);
    }

    [Fact]
    public void AGuestWhoseDeathOrRevivalWasLostSaysItAgain()
    {
        var copy = BecomeGuest();
        ConfirmDealings(0);
        uint self = Room.Manager.LocalUnitId;
        Say(HostUid, new H2R_HurtResult(0, self, 0, 100, 0, default, 0, default, IsDead: true));
        FramesUntil(() => Heard<C2H_PlayerRevive>().Count == 2);
        Assert.Single(Heard<C2H_PlayerDeath>());
        Replay(copy);
        Assert.Equal(2, Heard<C2H_PlayerDeath>().Count);
        Assert.Equal(PlayerFigure.AnimationType.Die, Entities.Get<PlayerSpineComponent>(Player).loopAnima);

        ConfirmDealings(1);
        Say(HostUid, new H2R_PlayerRevive(self, Entities.Get<Position>(Player).XY, 100, 60));
        Assert.False(Entities.Has<UnitDieComponent>(Player));
        Replay(copy);
        Assert.Equal(2, Heard<C2H_PlayerDeath>().Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADeadGuestKeepsWhatNoHostHasBuried(bool isConfirmed)
    {
        BecomeGuest();
        ConfirmDealings(0);
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = 3 };
        Bag.PickItem(Dirt, 7);
        Say(HostUid, new H2R_HurtResult(0, Room.Manager.LocalUnitId, 0, 100, 0, default, 0, default, IsDead: true));
        FramesUntil(() => Heard<C2H_PlayerDeath>().Count == 1);
        if (isConfirmed) ConfirmDealings(1);

        ThornveilNetworkSession.Instance.ForceExitRoomToMainMenu("the server has ended");
        Reenter();
        Assert.Equal(isConfirmed ? 0 : 7, Bag.GetItemCount(Dirt));
    }

    /// <summary>Or he would find all of it in his bag when his game has crashed, and in his grave once more.</summary>
    [Fact]
    public void ADeadGuestsBagIsSavedOnceTheHostHasHisThings()
    {
        BecomeGuest();
        ConfirmDealings(0);
        CurrentWorld.Instance.WorldInfo = CurrentWorld.Instance.WorldInfo with { difficult = 3 };
        Bag.PickItem(Dirt, 7);
        Saves.SaveGame();
        byte[] full = Saved();
        Say(HostUid, new H2R_HurtResult(0, Room.Manager.LocalUnitId, 0, 100, 0, default, 0, default, IsDead: true));
        FramesUntil(() => Heard<C2H_PlayerDeath>().Count == 1);
        Seconds(1);
        Assert.Equal(full, Saved());

        ConfirmDealings(1);
        Frames(2);
        Assert.Equal(0, Bag.GetItemCount(Dirt));
        Assert.Equal(InventoryFile.Encode(Bag), Saved());

        byte[] Saved()
        {
            string role = $"{World.GetSystem<PlayerDataSystem>().GetCurCharactorId()}";
            return File.ReadAllBytes(Path.Combine(ArchiveFolder.OfRole(role), SaveConst.inventorySavName));
        }
    }
}
