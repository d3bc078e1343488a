namespace Thornveil;

/// <summary>On an entity of its own: show this damage at this place.</summary>
public record struct DamageTextCreateCpt(float damage, Vector3 createPos) : IComponent;
