namespace ThornveilPlayerComponent;

// Requests on a player to put a piece of equipment on or take it off.

public record struct AddEquipmentWeapon(int id) : IComponent;
public record struct RemoveEquipmentWeapon(int id) : IComponent;

public record struct AddEquipmentHat(int id) : IComponent;
public record struct RemoveEquipmentHat(int id) : IComponent;

public record struct AddEquipmentCloth(int id) : IComponent;
public record struct RemoveEquipmentCloth(int id) : IComponent;

public record struct AddEquipmentShoes(int id) : IComponent;
public record struct RemoveEquipmentShoes(int id) : IComponent;

public record struct AddEquipmentAccessory(int id) : IComponent;
public record struct RemoveEquipmentAccessory(int id) : IComponent;

/// <summary>On an entity of its own: wear the local player's weapon once.</summary>
public struct UseWeaponEquipmentCpt : IComponent;
