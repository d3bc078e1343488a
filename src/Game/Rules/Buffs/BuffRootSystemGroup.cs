namespace ThornveilBuffSystem;

/// <summary>A frame of the buffs: some are asked to end, new ones come, timers run, and what has happened takes effect.</summary>
[In<BuffGroup>]
public sealed class BuffRootSystemGroup : SystemGroup;
