namespace Thornveil.Network;

// Tiles, walls, liquids, and what tiles remember.

/// <summary>Only a placement names an item.</summary>
[Message(3, IsDealing = true)]
public readonly record struct C2H_TileChanged(
    bool IsPlace, short I, short J, short TileType, byte TileState, int ItemId = 0, int ItemCount = 0) : ILayout<C2H_TileChanged>
{
    public C2H_TileChanged Layout(MessageCodec c)
    {
        var change = new C2H_TileChanged(c.Field(IsPlace), c.Field(I), c.Field(J), c.Field(TileType), c.Field(TileState));
        return change.IsPlace ? change with { ItemId = c.Field(ItemId), ItemCount = c.Field(ItemCount) } : change;
    }
}

public readonly record struct TileRow(short I, short J, short Type, byte State, byte[] ExtraData) : ILayout<TileRow>
{
    public TileRow Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(Type), c.Field(State), c.Field(ExtraData));
}

[Message(54)]
public readonly record struct H2R_TileChanged(IReadOnlyList<TileRow> Rows) : ILayout<H2R_TileChanged>
{
    public H2R_TileChanged Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(4, IsDealing = true)]
public readonly record struct C2H_WallChanged(bool IsPlace, short I, short J, short WallType, int ItemId = 0)
    : ILayout<C2H_WallChanged>
{
    public C2H_WallChanged Layout(MessageCodec c) => new(
        c.Field(IsPlace), c.Field(I), c.Field(J), c.Field(WallType), c.Field(ItemId));
}

public readonly record struct WallRow(short I, short J, short Type, byte State) : ILayout<WallRow>
{
    public WallRow Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(Type), c.Field(State));
}

[Message(55)]
public readonly record struct H2R_WallChanged(IReadOnlyList<WallRow> Rows) : ILayout<H2R_WallChanged>
{
    public H2R_WallChanged Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(111, IsDealing = true)]
public readonly record struct H2P_DigAchievementAck(int TileId) : ILayout<H2P_DigAchievementAck>
{
    public H2P_DigAchievementAck Layout(MessageCodec c) => new(c.Field(TileId));
}

[Message(112, IsDealing = true)]
public readonly record struct H2P_PlaceAchievementAck(int ItemId, short I, short J) : ILayout<H2P_PlaceAchievementAck>
{
    public H2P_PlaceAchievementAck Layout(MessageCodec c) => new(c.Field(ItemId), c.Field(I), c.Field(J));
}

[Message(114, IsDealing = true)]
public readonly record struct H2P_PlaceRejectedRefund(int ItemId) : ILayout<H2P_PlaceRejectedRefund>
{
    public H2P_PlaceRejectedRefund Layout(MessageCodec c) => new(c.Field(ItemId));
}

[Message(29)]
public readonly record struct C2H_LiquidChanged(short I, short J, LiquidKind Liquid, byte Volume) : ILayout<C2H_LiquidChanged>
{
    public C2H_LiquidChanged Layout(MessageCodec c) => new(
        c.Field(I), c.Field(J), (LiquidKind)c.Field((byte)Liquid), c.Field(Volume));
}

[Message(71)]
public readonly record struct H2R_LiquidUpdate(IReadOnlyList<C2H_LiquidChanged> Rows) : ILayout<H2R_LiquidUpdate>
{
    public H2R_LiquidUpdate Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(30, IsDealing = true)]
public readonly record struct C2H_TileInfoChange(short I, short J, short TileType, byte[] ExtraData) : ILayout<C2H_TileInfoChange>
{
    public C2H_TileInfoChange Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(TileType), c.Field(ExtraData));
}

[Message(72)]
public readonly record struct H2R_TileInfoChange(IReadOnlyList<C2H_TileInfoChange> Rows) : ILayout<H2R_TileInfoChange>
{
    public H2R_TileInfoChange Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(33, IsDealing = true)]
public readonly record struct C2H_TileStateChange(short I, short J, short TileType, byte NewState) : ILayout<C2H_TileStateChange>
{
    public C2H_TileStateChange Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(TileType), c.Field(NewState));
}

[Message(73, IsDealing = true)]
public readonly record struct H2R_TileStateChange(IReadOnlyList<C2H_TileStateChange> Rows) : ILayout<H2R_TileStateChange>
{
    public H2R_TileStateChange Layout(MessageCodec c) => new(c.Rows(Rows));
}

[Message(32)]
public readonly record struct C2H_AnimaStateChange(short I, short J, short TileType, byte Shape) : ILayout<C2H_AnimaStateChange>
{
    public C2H_AnimaStateChange Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(TileType), c.Field(Shape));
}

[Message(74)]
public readonly record struct H2R_AnimaStateChange(C2H_AnimaStateChange Change) : ILayout<H2R_AnimaStateChange>
{
    public H2R_AnimaStateChange Layout(MessageCodec c) => new(Change.Layout(c));
}

[Message(31)]
public readonly record struct C2H_TileEvent(short I, short J, short TileType, byte EventId) : ILayout<C2H_TileEvent>
{
    public C2H_TileEvent Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(TileType), c.Field(EventId));
}

[Message(75)]
public readonly record struct H2R_TileEvent(C2H_TileEvent Event) : ILayout<H2R_TileEvent>
{
    public H2R_TileEvent Layout(MessageCodec c) => new(Event.Layout(c));
}

[Message(25)]
public readonly record struct C2H_DigEvent(short I, short J, byte EventType) : ILayout<C2H_DigEvent>
{
    public C2H_DigEvent Layout(MessageCodec c) => new(c.Field(I), c.Field(J), c.Field(EventType));
}

[Message(77)]
public readonly record struct H2R_DigEvent(C2H_DigEvent Event) : ILayout<H2R_DigEvent>
{
    public H2R_DigEvent Layout(MessageCodec c) => new(Event.Layout(c));
}

[Message(76)]
public readonly record struct H2R_TileSpineSkin : ILayout<H2R_TileSpineSkin>
{
    public H2R_TileSpineSkin Layout(MessageCodec c) => this;
}
