namespace Thornveil.Tests;

public sealed class ItemFactsTests : GameFixture
{
    static string Card(int itemId) => string.Join("; ", ItemFacts.Of(itemId).Select(fact => $"{fact.Label} {fact.Value}"));

    [Theory]
    [InlineData(50000005, "攻击 11; 出手 每 0.55 秒一下; 挖掘 空手的 3.2 倍")]
    [InlineData(50000017, "攻击 39; 出手 每 0.55 秒一下; 魔力 每下 4")]
    [InlineData(51000006, "防御 +15%; 耐热 +6 度; 耐寒 +1.5 度")]
    [InlineData(54000004, "防御 +3%; 耐热 +16 度")]
    [InlineData(70000001, "生命 每秒 +1，10 秒; 中毒 每秒 -1 生命，8 秒; 再吃 只算最后一口，不叠加")]
    [InlineData(70000031, "生命 +70")]
    [InlineData(70000051, "解毒 马上见效")]
    [InlineData(60000009, "攻击 16; 魔力 4，再每秒 6; 冷却 2 秒; 施法 按住不放")]
    [InlineData(60000055, "魔力 20; 冷却 15 秒; 施法 按住 1.5 秒")]
    [InlineData(Ids.Wood, "")]
    public void ACardTellsWhatTheItemDoes(int itemId, string card) => Assert.Equal(card, Card(itemId));

    [Fact]
    public void EachPieceOfASetTellsItsGift()
    {
        foreach (var set in ConfigManager.Instance.CoordinateDataMap.Values)
        {
            string gift = ConfigManager.Instance.BuffDataMap[set.Buffs[0].BuffId].Desc.TrimEnd('。');
            Assert.All(set.Coordinates, piece => Assert.Contains($"套装 {gift}", Card(piece)));
        }
    }

    [Fact]
    public void EveryWeaponSuitMealAndSpellHasSomethingToTellInItsOwnWords()
    {
        foreach (var item in ConfigManager.Instance.ItemDataMap.Values)
        {
            bool isSaddle = item.Tag == ItemData.ItemTagType.SpecialEquipment;
            if (isSaddle || !(item.IsEquipment || item.IsConsumable || item.IsMagic)) continue;
            Assert.True(Card(item.Id) != "", $"{item.NameKey} tells nothing");
            Assert.False(Card(item.Id).Contains("状态"), $"{item.NameKey} has a buff without words: {Card(item.Id)}");
        }
    }
}
