namespace Thornveil.Tests;

/// <summary>A fireball holds 40 charges, a new sword 120 points.</summary>
public sealed class EnchantmentTests : GameFixture
{
    const int Saddle = 55000001;

    static TileEnchantmentExtraData Table(params EnchantmentSlotData[] slots) => new() { slots = slots };

    [Theory]
    [InlineData(BlankScroll, 1, Fireball, 1, BlankScroll, 40, 0)]
    [InlineData(Fireball, 40, BlankBook, 1, BlankBook, 40, 0)]
    [InlineData(Fireball, 55, BlankBook, 1, BlankBook, 40, 15)]
    [InlineData(Fireball, 39, BlankBook, 1, 0, 0, 39)]
    [InlineData(Sword, 30, Sword, 40, Sword, 70, 0)]
    [InlineData(Sword, 81, Sword, 50, Sword, 126, 0)]
    [InlineData(Fireball, 30, Fireball, 30, Fireball, 50, 0)]
    [InlineData(Sword, 30, Pickaxe, 40, 0, 0, 30)]
    [InlineData(BlankScroll, 1, BlankScroll, 1, 0, 0, 1)]
    [InlineData(Saddle, 1, Saddle, 1, 0, 0, 1)]
    public void APairBecomesItsProductAfterTenSecondsOfWork(
        int first, int firstCount, int second, int secondCount, int product, int productCount, int leftInFirst)
    {
        var table = new EnchantmentModel(Table(new(first, firstCount), new(second, secondCount), default));
        Assert.False(table.Tick(9.9f));
        table = new(new(table.Data.InCode()));

        Assert.Equal(product != 0, table.Tick(0.2f));
        int sealedMagic = product is BlankBook or BlankScroll ? Fireball : 0;
        Assert.Equal((new(product, productCount, sealedMagic), leftInFirst), (table.Data.Output, table.Data.Input0.itemCount));
    }

    [Fact]
    public void ScrollsThatAreLeftOverAreThereOnce()
    {
        var table = new EnchantmentModel(Table(new(BlankScroll, 3), new(Fireball, 40), default));
        table.Tick(10);
        Assert.Equal([new(BlankScroll, 2), default, new(BlankScroll, 40, Fireball)], table.Data.slots);
    }

    // The three slots as letters: a and b are swords, p is a product, - is empty.
    [Theory]
    [InlineData("---", "a--", "a--")]
    [InlineData("a--", "b--", "a--")]
    [InlineData("-b-", "a--", "ab-")]
    [InlineData("ab-", "-b-", "-b-")]
    [InlineData("---", "--p", "---")]
    [InlineData("--p", "---", "---")]
    [InlineData("--p", "ab-", "--p")]
    [InlineData("--p", "-b-", "-b-")] // He has taken a material just as it was used up.
    [InlineData("-cp", "-b-", "-b-")]
    [InlineData("-cp", "-c-", "-c-")]
    [InlineData("--p", "a-p", "--p")]
    public void AHostTakesOneLegalChangeFromAGuest(string hosts, string guests, string merged)
    {
        Assert.Equal(Read(merged).slots, EnchantmentTableHostSimulator.MergeClientSlotUpdate(Read(hosts), Read(guests)).slots);

        static TileEnchantmentExtraData Read(string letters) =>
            Table([.. letters.Select(letter => letter == '-' ? default : new EnchantmentSlotData(Sword, letter))]);
    }
}
