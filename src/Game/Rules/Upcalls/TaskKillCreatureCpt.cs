namespace Thornveil;

/// <summary>On an entity of its own: the local player has killed a creature with this id of the table.</summary>
public record struct TaskKillCreatureCpt(int creatureId) : IComponent;
