namespace Thornveil;

/// <summary>
/// The stream that the systems of a world draw from: <c>ref var random = ref World.GetSystem&lt;RandomSystem&gt;().Stream;</c>.
/// Main thread only; a parallel loop gives each item a stream of its own with <see cref="XorShift32.FromIndex"/>.
/// </summary>
[In<InitializationGroup>]
public sealed class RandomSystem : EntitySystem
{
    XorShift32 stream = new(Chance.NextSeed());

    public ref XorShift32 Stream => ref stream;
}
