namespace ThornveilPlayerComponent;

/// <summary>The slots of the player's record.</summary>
public enum EquipmentIndex : byte { Weapon, Hat, Cloth, Shoes, Accessory }

public static class EquipmentIndexExtensions
{
    public static ItemData.ItemTagType ToItemTag(this EquipmentIndex index) => ItemData.ItemTagType.Weapon + (byte)index;

    /// <summary>Null for a tag that the player does not wear.</summary>
    public static EquipmentIndex? ToEquipmentIndex(this ItemData.ItemTagType tag)
    {
        var index = (EquipmentIndex)(tag - ItemData.ItemTagType.Weapon);
        return index <= EquipmentIndex.Accessory ? index : null;
    }
}

/// <summary>Names a piece of equipment by its item id; 0 is none.</summary>
public interface IEquipmentPiece : IComponent
{
    int id { get; set; }
}

// What a unit wears.

public record struct EquipmentWeapon(int id) : IEquipmentPiece;
public record struct EquipmentHat(int id) : IEquipmentPiece;
public record struct EquipmentCloth(int id) : IEquipmentPiece;
public record struct EquipmentShoes(int id) : IEquipmentPiece;
public record struct EquipmentAccessory(int id) : IEquipmentPiece;
public record struct EquipmentSpecial(int id) : IEquipmentPiece;

// Requests to put a piece on.

public record struct AddEquipmentWeapon(int id) : IEquipmentPiece;
public record struct AddEquipmentHat(int id) : IEquipmentPiece;
public record struct AddEquipmentCloth(int id) : IEquipmentPiece;
public record struct AddEquipmentShoes(int id) : IEquipmentPiece;
public record struct AddEquipmentAccessory(int id) : IEquipmentPiece;
public record struct AddEquipmentSpecial(int id) : IEquipmentPiece;

// Requests to take off what is worn.

public record struct RemoveEquipmentWeapon(int id) : IEquipmentPiece;
public record struct RemoveEquipmentHat(int id) : IEquipmentPiece;
public record struct RemoveEquipmentCloth(int id) : IEquipmentPiece;
public record struct RemoveEquipmentShoes(int id) : IEquipmentPiece;
public record struct RemoveEquipmentAccessory(int id) : IEquipmentPiece;
public record struct RemoveEquipmentSpecial(int id) : IEquipmentPiece;

/// <summary>What the unit wears has changed.</summary>
public struct EquipmentChange : IComponent;

/// <summary>On an entity of its own: the local player's weapon has landed a blow.</summary>
public struct UseWeaponEquipmentCpt : IComponent;

/// <summary>On an entity of its own: the local player's armour has taken a blow.</summary>
public struct UseDefendEuqipmentCpt : IComponent;
