namespace Thornveil.Network;

// Joining, living, dying and talking.

/// <summary>A guest asks for the world. His unit id is 0 until he has been given one.</summary>
[Message(1)]
public readonly record struct C2H_PlayerInfo(
    uint UnitId, long RoleId, string Name, float Hp, float Mp, byte Gender, int HairColor, int Hairstyle, int EyeColor,
    int Weapon, int Hat, int Cloth, int Shoes, int Accessory) : ILayout<C2H_PlayerInfo>
{
    public C2H_PlayerInfo Layout(MessageCodec c) => new(
        c.Field(UnitId), c.Field(RoleId), c.Field(Name), c.Field(Hp), c.Field(Mp), c.Field(Gender), c.Field(HairColor),
        c.Field(Hairstyle), c.Field(EyeColor), c.Field(Weapon), c.Field(Hat), c.Field(Cloth), c.Field(Shoes),
        c.Field(Accessory));
}

[Message(101)]
public readonly record struct H2P_ClientID(
    uint UnitIdRangeMin, uint UnitIdRangeMax, uint PlayerUnitId, short SpawnI, short SpawnJ,
    byte PlayerSlotId) : ILayout<H2P_ClientID>
{
    public H2P_ClientID Layout(MessageCodec c) => new(
        c.Field(UnitIdRangeMin), c.Field(UnitIdRangeMax), c.Field(PlayerUnitId), c.Field(SpawnI), c.Field(SpawnJ),
        c.Field(PlayerSlotId));
}

[Message(107)]
public readonly record struct H2P_PlayerInfoAck(
    short SpawnI, short SpawnJ, float Hp, float Mp, bool Allowed, string WorldName, bool AllowCreateMode,
    bool AllowPvp) : ILayout<H2P_PlayerInfoAck>
{
    public H2P_PlayerInfoAck Layout(MessageCodec c) => new(
        c.Field(SpawnI), c.Field(SpawnJ), c.Field(Hp), c.Field(Mp), c.Field(Allowed), c.Field(WorldName),
        c.Field(AllowCreateMode), c.Field(AllowPvp));
}

[Message(21)]
public readonly record struct C2H_ReceiveWorldBasic : ILayout<C2H_ReceiveWorldBasic>
{
    public C2H_ReceiveWorldBasic Layout(MessageCodec c) => this;
}

[Message(18)]
public readonly record struct C2H_WorldInitAck(uint PlayerUnitId) : ILayout<C2H_WorldInitAck>
{
    public C2H_WorldInitAck Layout(MessageCodec c) => new(c.Field(PlayerUnitId));
}

[Message(108)]
public readonly record struct H2P_WorldInfoAck(int DayCount, float WorldTime) : ILayout<H2P_WorldInfoAck>
{
    public H2P_WorldInfoAck Layout(MessageCodec c) => new(c.Field(DayCount), c.Field(WorldTime));
}

[Message(17)]
public readonly record struct C2H_SetSpawnPoint(short SpawnI, short SpawnJ) : ILayout<C2H_SetSpawnPoint>
{
    public C2H_SetSpawnPoint Layout(MessageCodec c) => new(c.Field(SpawnI), c.Field(SpawnJ));
}

[Message(16, IsDealing = true)]
public readonly record struct C2H_PlayerDeath(
    uint UnitId, Vector2 Place, uint AttackerUnitId, byte DeathCause, short AttackerKind, short TombI, short TombJ,
    IReadOnlyList<StackRow> DropItems) : ILayout<C2H_PlayerDeath>
{
    public C2H_PlayerDeath Layout(MessageCodec c) => new(
        c.Field(UnitId), c.Field(Place), c.Field(AttackerUnitId), c.Field(DeathCause), c.Field(AttackerKind), c.Field(TombI),
        c.Field(TombJ), c.FewRows(DropItems));
}

[Message(67)]
public readonly record struct H2R_PlayerDeath(uint UnitId, Vector2 Place) : ILayout<H2R_PlayerDeath>
{
    public H2R_PlayerDeath Layout(MessageCodec c) => new(c.Field(UnitId), c.Field(Place));
}

[Message(38, IsDealing = true)]
public readonly record struct C2H_PlayerRevive(uint UnitId, Vector2 Place, float Hp, float Mp) : ILayout<C2H_PlayerRevive>
{
    public C2H_PlayerRevive Layout(MessageCodec c) => new(c.Field(UnitId), c.Field(Place), c.Field(Hp), c.Field(Mp));
}

[Message(68)]
public readonly record struct H2R_PlayerRevive(uint UnitId, Vector2 Place, float Hp, float Mp) : ILayout<H2R_PlayerRevive>
{
    public H2R_PlayerRevive Layout(MessageCodec c) => new(c.Field(UnitId), c.Field(Place), c.Field(Hp), c.Field(Mp));
}

[Message(20)]
public readonly record struct C2H_Chat(byte ChatType, string Content) : ILayout<C2H_Chat>
{
    public C2H_Chat Layout(MessageCodec c) => new(c.Field(ChatType), c.Field(Content));
}

[Message(66)]
public readonly record struct H2R_Chat(uint SenderUnitId, string SenderName, byte ChatType, string Content) : ILayout<H2R_Chat>
{
    public H2R_Chat Layout(MessageCodec c) => new(
        c.Field(SenderUnitId), c.Field(SenderName), c.Field(ChatType), c.Field(Content));
}
