namespace Thornveil.Tests;

public sealed class RecipeTests : GameFixture
{
    static IEnumerable<CraftingInfo> Offered(CraftingGender player) =>
        Enumerable.Range(1, 5).SelectMany(category => new RecipeBook(player).List(category, 0, atTable: true));

    static void Give(IEnumerable<ItemAmount> stacks)
    {
        Bag.ClearItemList();
        foreach (var (itemId, count) in stacks) Bag.PickItem(itemId, count);
    }

    [Fact]
    public void EveryRecipeIsOfferedAndTurnsExactlyItsInputsIntoItsProduct()
    {
        Recipe[] offered = [.. Offered(CraftingGender.M).Union(Offered(CraftingGender.F)), .. RecipeBook.Brews()];
        int rows = XmlFacade.Instance.Get<CraftingInfoProvider>().GetWholeList().Count
            + XmlFacade.Instance.Get<AlchemyInfoProvider>().GetWholeList().Count;
        Assert.Equal(rows, offered.Length);

        foreach (var recipe in offered)
        {
            Give([.. recipe.Inputs.SkipLast(1), recipe.Inputs[^1].Plus(-1)]);
            Assert.False(Crafting.TryMake(recipe), $"{recipe.Id} was made of too little");
            Give(recipe.Inputs);
            Assert.True(Crafting.TryMake(recipe), $"{recipe.Id} was not made");
            Assert.Equal(recipe.Output.Count, Bag.GetItemCount(recipe.Output.ItemId));
            Assert.All(Bag.Items, item => Assert.True(item.IsEmpty || item.ItemId == recipe.Output.ItemId));
        }
    }

    [Fact]
    public void TheSubCategoriesOfACategoryShareOutItsRecipes()
    {
        var book = new RecipeBook(CraftingGender.M);
        foreach (int category in Enumerable.Range(1, 5))
        {
            var subs = XmlFacade.Instance.Get<CraftingSubTagInfoProvider>().GetByTagId(category);
            Assert.Equal(book.List(category, 0, true).Select(recipe => recipe.Id).Order(),
                subs.SelectMany(sub => book.List(category, sub.SubId, true)).Select(recipe => recipe.Id).Order());
        }
    }

    [Theory]
    [InlineData(CraftingGender.M, "Coat", true, "Coat")]
    [InlineData(CraftingGender.M, "Coat F", false, "Coat")]
    [InlineData(CraftingGender.F, "Coat", false, "Coat F")]
    [InlineData(CraftingGender.F, "Hat", true, "Hat")]
    public void APlayerIsOfferedHisOwnCut(CraftingGender player, string icon, bool isOffered, string ownIcon)
    {
        ItemData[] items = [new() { Id = 1, Icon = "Coat" }, new() { Id = 2, Icon = "Coat F" }, new() { Id = 3, Icon = "Hat" }];
        var cuts = new CraftingGenderUtil(items);
        var item = items.Single(item => item.Icon == icon);

        Assert.Equal(isOffered, cuts.MatchesPlayer(CraftingGender.None, item, player));
        Assert.Equal(ownIcon, cuts.ResolveForPlayer(item, player).Icon);
    }

    [Theory]
    [InlineData(8, true)]
    [InlineData(9, false)]
    public void AFullBagMakesOnlyWhatFitsWhereItsMaterialsWere(int wood, bool isMade)
    {
        Give([new(Wood, wood), .. Enumerable.Repeat(new ItemAmount(Sword, 9), ItemProxy.CAPACITY - 1)]);

        Assert.Equal(isMade, Crafting.TryMake(new AlchemyInfo { Inputs = [new(Wood, 8)], Output = new(Pickaxe, 160) }));
        Assert.Equal(isMade ? (0, 160) : (wood, 0), (Bag.GetItemCount(Wood), Bag.GetItemCount(Pickaxe)));
    }

    [Fact]
    public void AMaterialThatIsListedTwiceIsNeededTwice()
    {
        Give([new(Wood, 5)]);
        Assert.False(Crafting.CanPay([new(Wood, 3), new(Wood, 3)]));
    }

    [Fact]
    public void EveryMagicCanBeRechargedAndItsChargesLeaveItWhole()
    {
        foreach (var level in ConfigManager.Instance.MagicDataMap.Values.Where(level => level.RechargeInput.Count > 0))
        {
            MagicProxy.Instance.Reset();
            var magic = MagicProxy.GetItemMagicModel(level.Id, 0);
            Give(level.RechargeInput);
            Assert.True(Crafting.TryRecharge(magic));
            Assert.False(Crafting.TryRecharge(magic));

            Assert.True(Crafting.TryExtract(magic));
            Assert.False(Crafting.TryExtract(magic));
            Assert.Equal(new(magic.ItemId, magic.ItemData.StackMax), Assert.Single(Bag.Items, item => !item.IsEmpty).ToStack());
        }
    }

    [Fact]
    public void ARefilledMagicComesBackIntoTheHandThatHasUsedItUp()
    {
        const int fireball = 60000000, fireballOfLevel2 = 60000001;
        var learned = MagicProxy.GetItemMagicModel(fireball, 9);
        Give([new(Wood, 1)]);
        Assert.True(Crafting.TryExtract(learned));
        Bag.ItemSelectItemIndex = Bag.FindSlot(item => item.ItemId == fireball);
        Bag.ItemSelectItem!.ItemCount = 0;
        Bag.SetItem(0, Bag.ItemSelectItem.GetCopy());

        for (int refill = 0; refill < 3; refill++) MagicProxy.Instance.RechargeMagic(learned.Kind);
        Assert.True(Crafting.TryExtract(learned));
        Assert.Equal(new(fireballOfLevel2, learned.ItemData.StackMax), Bag.ItemSelectItem!.ToStack());
        Assert.Equal(2, Bag.Items.Count(item => !item.IsEmpty));
    }
}
