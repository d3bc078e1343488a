namespace Thornveil.Network;

// Bags, equipment and containers.

public readonly record struct StackRow(int ItemId, int Count) : ILayout<StackRow>
{
    public StackRow Layout(MessageCodec c) => new(c.Field(ItemId), c.Field(Count));
}

[Message(10)]
public readonly record struct C2H_BackpackChanged(byte Slot, int ItemId, int Count) : ILayout<C2H_BackpackChanged>
{
    public C2H_BackpackChanged Layout(MessageCodec c) => new(c.Field(Slot), c.Field(ItemId), c.Field(Count));
}

[Message(105)]
public readonly record struct H2P_BackpackSync(IReadOnlyList<C2H_BackpackChanged> Rows) : ILayout<H2P_BackpackSync>
{
    public H2P_BackpackSync Layout(MessageCodec c) => new(c.FewRows(Rows));
}

[Message(106, IsDealing = true)]
public readonly record struct H2P_PickItem(IReadOnlyList<StackRow> Rows) : ILayout<H2P_PickItem>
{
    public H2P_PickItem Layout(MessageCodec c) => new(c.FewRows(Rows));
}

[Message(11)]
public readonly record struct C2H_EquipmentChanged(byte Slot, int ItemId, int Count) : ILayout<C2H_EquipmentChanged>
{
    public C2H_EquipmentChanged Layout(MessageCodec c) => new(c.Field(Slot), c.Field(ItemId), c.Field(Count));
}

[Message(63)]
public readonly record struct H2R_EquipmentChanged(uint UnitId, byte Slot, int ItemId, int Count) : ILayout<H2R_EquipmentChanged>
{
    public H2R_EquipmentChanged Layout(MessageCodec c) => new(c.Field(UnitId), c.Field(Slot), c.Field(ItemId), c.Field(Count));
}

[Message(13, IsDealing = true)]
public readonly record struct C2H_OpenContainerReq(short I, short J) : ILayout<C2H_OpenContainerReq>
{
    public C2H_OpenContainerReq Layout(MessageCodec c) => new(c.Field(I), c.Field(J));
}

[Message(104)]
public readonly record struct H2P_ContainerData(bool Success, short I, short J, short TileType, byte TileState, byte[] ExtraData)
    : ILayout<H2P_ContainerData>
{
    public static H2P_ContainerData Refusal(short i, short j) => new(false, i, j, 0, 0, []);

    public H2P_ContainerData Layout(MessageCodec c)
    {
        bool success = c.Field(Success);
        return success
            ? new(true, c.Field(I), c.Field(J), c.Field(TileType), c.Field(TileState), c.Field(ExtraData))
            : Refusal(c.Field(I), c.Field(J));
    }
}

[Message(15, IsDealing = true)]
public readonly record struct C2H_ContainerItemChanged(short I, short J, byte Slot, int ItemId, int Count)
    : ILayout<C2H_ContainerItemChanged>
{
    public C2H_ContainerItemChanged Layout(MessageCodec c) => new(
        c.Field(I), c.Field(J), c.Field(Slot), c.Field(ItemId), c.Field(Count));
}

[Message(109)]
public readonly record struct H2P_ContainerUI(short I, short J, float Progress) : ILayout<H2P_ContainerUI>
{
    public H2P_ContainerUI Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(Progress));
}

[Message(14, IsDealing = true)]
public readonly record struct C2H_CloseContainer(short I, short J) : ILayout<C2H_CloseContainer>
{
    public C2H_CloseContainer Layout(MessageCodec c) => new(c.Field(I), c.Field(J));
}

[Message(22, IsDealing = true)]
public readonly record struct C2H_CloseInventory : ILayout<C2H_CloseInventory>
{
    public C2H_CloseInventory Layout(MessageCodec c) => this;
}

/// <summary>Where one side's <see cref="ReliableChannel"/> stands; with a number, also which dealing comes next.</summary>
public readonly record struct ChannelNote(uint Taken, uint Oldest, uint Number = uint.MaxValue, uint Checksum = 0)
    : ILayout<ChannelNote>
{
    public const byte Bytes = 16;

    public ChannelNote Layout(MessageCodec c) => new(c.Field(Taken), c.Field(Oldest), c.Field(Number), c.Field(Checksum));
}

/// <summary>A <see cref="C2H_EntityMessage"/> to unit 0, which a version without such a channel drops.</summary>
[Message(24, 0, 0, 0, 0, ChannelNote.Bytes)]
public readonly record struct C2H_ChannelNote(ChannelNote Note) : ILayout<C2H_ChannelNote>
{
    public C2H_ChannelNote Layout(MessageCodec c) => new(Note.Layout(c));
}

/// <summary>A <see cref="H2P_EntityMessage"/> with one row from unit 0, which a version without such a channel ignores.</summary>
[Message(110, 0, 1, 0, 0, 0, 0, ChannelNote.Bytes)]
public readonly record struct H2P_ChannelNote(ChannelNote Note) : ILayout<H2P_ChannelNote>
{
    public H2P_ChannelNote Layout(MessageCodec c) => new(Note.Layout(c));
}
