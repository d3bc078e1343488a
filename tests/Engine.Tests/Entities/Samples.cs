using Engine.Entities;

namespace Engine.Tests.Entities;

record struct Health(int Value) : IComponent;
record struct Label(string Text) : IComponent;
record struct Aim(Entity Target, (int Rank, Entity Who) Helper = default) : IComponent;
record struct Hit(int Damage, Entity From = default) : IListElement;
struct Burning : IComponent;
struct Wet : IComponent;
