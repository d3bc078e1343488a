namespace ThornveilBuffSystem;

/// <summary>In each frame some buffs are asked to end, new ones come, timers run, and what has happened takes effect.</summary>
[In<BuffGroup>]
public sealed class BuffRootSystemGroup : SystemGroup;
