using ThornveilBuffComponent;
using ThornveilPlayerComponent;
using ThornveilPlayerSystem;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

public sealed class EquipmentTests : PlayerInWorld
{
    const int BearHat = 51000007, BearCoat = 52000007, BearShoes = 53000007, IronHelmet = 51000003;

    PlayerModel Model => Data.PlayerModel!;
    EquipEventSystem Events => World.GetSystem<EquipEventSystem>();

    Vector4 Values
    {
        get
        {
            var (body, skin) =
                (Entities.Get<PlayerInfomationComponent>(Player), Entities.Get<TemperatureResistComponent>(Player));
            return new(body.atk, body.def, skin.resistHeat, skin.resistCold);
        }
    }

    uint[] Buffs => [.. Entities.EnsureList<BuffComponent_Local>(Player).Select(buff => buff.id)];

    static void PutOn(int itemId, int durability = 100)
    {
        Bag.PickItem(itemId, durability);
        Bag.ClickInventoryItem(Bag.FindSlot(item => item.ItemId == itemId));
    }

    [Fact]
    public void AWeaponCountsInTheSecondFrameAndIsWornInTheThird()
    {
        float bare = Values.X;
        PutOn(Sword);
        Frames();
        Assert.Equal(bare, Values.X);
        Frames();
        Assert.Equal((bare + 5, false), (Values.X, Entities.GetOrDefault<EquipmentWeapon>(Player).id == Sword));
        Frames();
        Assert.Equal(Sword, Entities.Get<EquipmentWeapon>(Player).id);
    }

    [Fact]
    public void AfterAnyStormOfChangesABarePlayerHasHisOwnValuesAndNoSetBuff()
    {
        int[] gear =
            [Sword, Pickaxe, BearHat, BearCoat, BearShoes, IronHelmet,
                .. ConfigManager.Instance.EquipmentDataMap.Select(e => e.Id)];
        var bare = Values;
        var random = new XorShift32(3);
        for (int change = 0; change < 600; change++)
        {
            Events.Equipment(Player, gear[random.NextInt(change % 2 == 0 ? 6 : gear.Length)]);
            Frames(random.NextInt(3));
        }
        Assert.NotEqual(bare, Values);

        for (var tag = ItemData.ItemTagType.Weapon; tag <= ItemData.ItemTagType.SpecialEquipment; tag++)
            Events.Equipment(Player, 0, tag);
        Frames(5);
        Assert.InRange(Vector4.Distance(bare, Values), 0, 1e-3);
        Assert.Empty(Buffs);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(5)]
    public void ASetGrantsItsBuffOnlyWhileItIsComplete(int framesWorn)
    {
        foreach (int piece in new[] { BearHat, BearCoat, BearShoes }) PutOn(piece);
        Frames(framesWorn);
        if (framesWorn == 5) Assert.Equal([(uint)BuffId.BearSuit], Buffs);

        PutOn(IronHelmet);
        Frames(5);
        Assert.Empty(Buffs);
        Assert.Equal(100, Bag.GetItemCount(BearHat));
    }

    [Fact]
    public void ChangingHatsWithAFullBagLosesNothing()
    {
        PutOn(BearHat, durability: 17);
        FillBag(fromSlot: 1);
        PutOn(IronHelmet);
        Assert.Equal((IronHelmet, 17), (Model.Hat!.ItemId, Bag.GetItemCount(BearHat)));
        Assert.Empty(Thrown);
    }

    [Fact]
    public void TheSlotThatHasDrawnTheSwordBringsBackThePickaxe()
    {
        PutOn(Pickaxe);
        Bag.SetItem(3, ItemProxy.CreateItem(Sword, 90));
        foreach (int drawn in new[] { Sword, Pickaxe, Sword })
        {
            Bag.ActivateInventoryItem(3);
            Assert.Equal(drawn, Model.Weapon!.ItemId);
        }
    }

    [Fact]
    public void GearThatNoSlotTakesStaysInTheBag()
    {
        Bag.PickItem(ItemIDConst.ITEM_ID_LEATHER_SADDLE, 1);
        Assert.False(Data.SetEquipment(Bag.Items[0]));
        World.GetSystem<ItemHandleSystem>().UseItemEquipment(Bag.Items[0]);
        Assert.Equal(1, Bag.GetItemCount(ItemIDConst.ITEM_ID_LEATHER_SADDLE));
    }

    [Fact]
    public void AWeaponWearsOnceAFrameAndIsReplacedByItsLikeThenByAnyThenByNothing()
    {
        float bare = Values.X;
        PutOn(Sword, durability: 2);
        Bag.PickItem(Pickaxe, 1);
        Bag.PickItem(Sword, 1);

        var held = new List<(int, int)>();
        for (int frame = 0; frame < 5; frame++)
        {
            for (int blow = 0; blow < 3; blow++) Entities.Create(new UseWeaponEquipmentCpt());
            Frames();
            held.Add((Model.Weapon!.ItemId, Bag.Items.Count(item => !item.IsEmpty)));
        }
        Frames(3);
        Assert.Equal([(Sword, 2), (Sword, 1), (Pickaxe, 0), (0, 0), (0, 0)], held);
        Assert.Equal(bare, Values.X, 1e-4);
    }

    [Fact]
    public void ABlowWearsAllArmourButNotTheWeapon()
    {
        foreach (int piece in new[] { Sword, BearHat, BearShoes }) PutOn(piece);
        Entities.Create(new UseDefendEuqipmentCpt());
        Frames(3);
        Assert.Equal((100, 99, 99), (Model.Weapon!.ItemCount, Model.Hat!.ItemCount, Model.Shoes!.ItemCount));
    }

    [Fact]
    public void ACharacterWhoWasSavedDeadComesBackWhole()
    {
        Data.InitLocalPlayerData(new() { id = 9, hairstyleType = HairstyleType.M_1, hp = -20, hpMax = 100, mp = 5, mpMax = 60 });
        Assert.Equal((100, 60), (Data.PlayerModel!.HP, Data.PlayerModel.MP));
    }

    [Fact]
    public void ACharacterComesBackFromHisRecordDressedAsHeWas()
    {
        var role = new RoleInfomation
        {
            id = 9,
            characterName = "小满",
            genderType = GenderType.F,
            hp = 40,
            hpMax = 100,
            mp = 5,
            mpMax = 60,
            weapon = Sword,
            weaponCount = 33,
            shoes = BearShoes,
            shoesCount = 4,
        };
        Data.InitLocalPlayerData(role);
        UnitManager.Instance.ResetForMapEditorPreview(new(32.5f, 10));
        Frames(6);

        Assert.Equal(role with { hairstyleType = HairstyleType.F_1 }, Data.GetRoleInfomation() with { mp = 5 });
        Assert.Equal(BearShoes, Entities.Get<EquipmentShoes>(Player).id);
        Assert.Contains("修复存档[小满]的发型数据: 0 -> 101", Complaints);
    }

    [Theory]
    [InlineData(0u, PlayerDeathCause.Drown, "阿青 淹死了")]
    [InlineData(0u, PlayerDeathCause.Trap, "阿青 被扎死了")]
    [InlineData(0u, PlayerDeathCause.Normal, "阿青 倒下了")]
    [InlineData(999u, PlayerDeathCause.Normal, "阿青 被 野猪 杀死了")]
    public void HeDiesOnceAndOnlyAtZero(uint attacker, PlayerDeathCause cause, string line)
    {
        Entities.Add(Player, new PlayerLastDamageSourceComponent(attacker, attackerKind: 6, cause));
        Entities.Get<PlayerInfomationComponent>(Player).hp = 0.01f;
        Frames();
        Assert.Equal((0.01f, false), (Model.HP, Entities.Has<UnitDieComponent>(Player)));

        Entities.Get<PlayerInfomationComponent>(Player).hp = 0;
        Frames(3);
        Assert.Equal(line, Assert.Single(ConsoleCtrl.Instance.Messages).Content);
        Assert.Equal(32.5f, MiniMapSystem.DeathPosition?.X);
    }
}
