namespace Thornveil;

/// <summary>
/// The local player's character, as panels show it and saves keep it. A bare slot holds null or an empty model.
/// </summary>
public sealed class PlayerModel : Model
{
    readonly HashSet<int> unlockedItems = [];

    public long id { get; init; }

    public string Name { get; set => Set(ref field, value, "name"); } = "";
    public GenderType GenderType { get; set => Set(ref field, value, "genderType"); }
    public HairstyleType HairstyleType { get; set => Set(ref field, value, "hairstyleType"); }
    public HairColorType HairColorType { get; set => Set(ref field, value, "hairColorType"); }
    public EyeColorType EyeColorType { get; set => Set(ref field, value, "eyeColorType"); }

    public float HP { get; set => Set(ref field, value, "hp"); }
    public float HPMax { get; set => Set(ref field, value, "hpMax"); }
    public float MP { get; set => Set(ref field, value, "mp"); }
    public float MPMax { get; set => Set(ref field, value, "mpMax"); }
    public float Temperature { get; set => Set(ref field, value, "temperature"); }

    // The part of the maxima that ends with a buff, and is not saved.
    public float HPMaxFromBuffs { get; set; }
    public float MPMaxFromBuffs { get; set; }

    public ItemModel? Weapon { get; set => Set(ref field, value, "weapon"); }
    public ItemModel? Hat { get; set => Set(ref field, value, "hat"); }
    public ItemModel? Cloth { get; set => Set(ref field, value, "cloth"); }
    public ItemModel? Shoes { get; set => Set(ref field, value, "shoes"); }
    public ItemModel? Accessory { get; set => Set(ref field, value, "accessory"); }

    public int SaveTime { get; set => Set(ref field, value, "saveTime"); }
    public int UseTime { get; set => Set(ref field, value, "useTime"); }
    public int GoldenCoin { get; set => Set(ref field, value, "goldenCoin"); }
    public int TotalMoney { get; set => Set(ref field, value, "totalMoney"); }
    public int MoneyMonth { get; set => Set(ref field, value, "moneyMonth"); }

    public ItemModel? this[EquipmentIndex index]
    {
        get => index switch
        {
            EquipmentIndex.Weapon => Weapon,
            EquipmentIndex.Hat => Hat,
            EquipmentIndex.Cloth => Cloth,
            EquipmentIndex.Shoes => Shoes,
            EquipmentIndex.Accessory => Accessory,
            _ => null,
        };
        set
        {
            switch (index)
            {
                case EquipmentIndex.Weapon: Weapon = value; break;
                case EquipmentIndex.Hat: Hat = value; break;
                case EquipmentIndex.Cloth: Cloth = value; break;
                case EquipmentIndex.Shoes: Shoes = value; break;
                case EquipmentIndex.Accessory: Accessory = value; break;
            }
        }
    }

    public void UnlockItem(params IEnumerable<int> itemIds) => unlockedItems.UnionWith(itemIds.Where(itemId => itemId != 0));

    public bool ItemIsUnlocked(int itemId) => unlockedItems.Contains(itemId);
}
