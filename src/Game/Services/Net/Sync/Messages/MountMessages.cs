namespace Thornveil.Network;

// Mounts, stables and the guardian: what a guest asks for as a special event, and what the host tells of mounts.

[Message(19, 1)]
public readonly record struct SpecialEvent_Mount(uint MountUnitId) : ILayout<SpecialEvent_Mount>
{
    public SpecialEvent_Mount Layout(MessageCodec c) => new(c.Field(MountUnitId));
}

[Message(19, 2)]
public readonly record struct SpecialEvent_Dismount : ILayout<SpecialEvent_Dismount>
{
    public SpecialEvent_Dismount Layout(MessageCodec c) => this;
}

[Message(19, 3, IsDealing = true)]
public readonly record struct SpecialEvent_CreatureEquip(uint MountUnitId, int EquipmentItemId)
    : ILayout<SpecialEvent_CreatureEquip>
{
    public SpecialEvent_CreatureEquip Layout(MessageCodec c) => new(c.Field(MountUnitId), c.Field(EquipmentItemId));
}

[Message(19, 9)]
public readonly record struct SpecialEvent_CloseCreatureCon(
    short ContainerI, short ContainerJ, uint MountUnitId = 0, short MountKind = 0,
    int SaddleId = 0) : ILayout<SpecialEvent_CloseCreatureCon>
{
    public SpecialEvent_CloseCreatureCon Layout(MessageCodec c)
    {
        var shut = new SpecialEvent_CloseCreatureCon(c.Field(ContainerI), c.Field(ContainerJ));
        return c.Has(sizeof(uint) + sizeof(short) + sizeof(int))
            ? shut with { MountUnitId = c.Field(MountUnitId), MountKind = c.Field(MountKind), SaddleId = c.Field(SaddleId) }
            : shut;
    }
}

[Message(19, 11)]
public readonly record struct SpecialEvent_ActivateGuard(uint BossUnitId) : ILayout<SpecialEvent_ActivateGuard>
{
    public SpecialEvent_ActivateGuard Layout(MessageCodec c) => new(c.Field(BossUnitId));
}

[Message(19, 15)]
public readonly record struct SpecialEvent_ReleaseFromContainer(uint MountUnitId, short MountKind)
    : ILayout<SpecialEvent_ReleaseFromContainer>
{
    public SpecialEvent_ReleaseFromContainer Layout(MessageCodec c) => new(c.Field(MountUnitId), c.Field(MountKind));
}

[Message(64, 0)]
public readonly record struct MountEvent_Mount(
    uint PlayerUnitId, short MountKind, byte MountVariety, int SaddleId, Vector2 Place, bool FaceLeft, float MountHp = 0,
    float FlyEnergy = 100, bool IsFlyingAlpaca = false) : ILayout<MountEvent_Mount>
{
    public MountEvent_Mount Layout(MessageCodec c)
    {
        var ride = new MountEvent_Mount(
            c.Field(PlayerUnitId), c.Field(MountKind), c.Field(MountVariety), c.Field(SaddleId), c.Field(Place),
            c.Field(FaceLeft));
        return c.Has(2 * sizeof(float) + sizeof(bool))
            ? ride with { MountHp = c.Field(MountHp), FlyEnergy = c.Field(FlyEnergy), IsFlyingAlpaca = c.Field(IsFlyingAlpaca) }
            : ride;
    }
}

[Message(64, 1)]
public readonly record struct MountEvent_Dismount(
    uint PlayerUnitId, uint NewMountUnitId = 0, short MountKind = 0, int SaddleId = 0,
    Vector2 Place = default) : ILayout<MountEvent_Dismount>
{
    public MountEvent_Dismount Layout(MessageCodec c)
    {
        uint player = c.Field(PlayerUnitId);
        return c.Has(sizeof(uint) + sizeof(short) + sizeof(int) + 2 * sizeof(float))
            ? new(player, c.Field(NewMountUnitId), c.Field(MountKind), c.Field(SaddleId), c.Field(Place))
            : new(player);
    }
}

[Message(64, 2)]
public readonly record struct MountEvent_ShutInContainer(
    uint PlayerUnitId, uint MountUnitId, short MountKind, int SaddleId, short ContainerI, short ContainerJ,
    Vector2 Place) : ILayout<MountEvent_ShutInContainer>
{
    public MountEvent_ShutInContainer Layout(MessageCodec c) => new(
        c.Field(PlayerUnitId), c.Field(MountUnitId), c.Field(MountKind), c.Field(SaddleId), c.Field(ContainerI),
        c.Field(ContainerJ), c.Field(Place));
}

[Message(64, 3)]
public readonly record struct MountEvent_ReleaseFromContainer(uint PlayerUnitId, uint MountUnitId, short MountKind)
    : ILayout<MountEvent_ReleaseFromContainer>
{
    public MountEvent_ReleaseFromContainer Layout(MessageCodec c) => new(
        c.Field(PlayerUnitId), c.Field(MountUnitId), c.Field(MountKind));
}

[Message(80)]
public readonly record struct H2R_SetCreatureEquip(IReadOnlyList<SpecialEvent_CreatureEquip> Rows) : ILayout<H2R_SetCreatureEquip>
{
    public H2R_SetCreatureEquip Layout(MessageCodec c) => new(c.Rows(Rows));
}
