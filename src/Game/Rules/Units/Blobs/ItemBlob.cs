namespace ThornveilUnitComponent;

/// <summary>A dropped pile: id and count (8 bytes), the statue (4), and the bound magic (4) if there is one.</summary>
public static class ItemBlob
{
    const int WithCount = 8, WithStatue = 12, WithMagic = 16;

    public static InfoBlob Write(ItemUnitComponent item) => BytePackage.Encode(package =>
    {
        package.WriteInt(item.itemId);
        package.WriteInt(item.count);
        package.WriteShort(item.statueCreatureKind);
        package.WriteByte(item.statueLoopAnima);
        package.WriteBool(item.statueFaceLeft);
        if (item.boundMagicId != 0) package.WriteInt(item.boundMagicId);
    });

    /// <summary>False unless it holds at least one of an item that the tables know.</summary>
    public static bool TryRead(InfoBlob info, out ItemUnitComponent item)
    {
        var package = info.Read();
        item = new(package.ReadInt(), package.ReadInt());
        if (info.Length >= WithStatue)
        {
            item.statueCreatureKind = package.ReadShort();
            item.statueLoopAnima = package.ReadByte();
            item.statueFaceLeft = package.ReadBool();
        }
        if (info.Length >= WithMagic) item.boundMagicId = package.ReadInt();

        return info.Length >= WithCount && item is { itemId: > 0, count: > 0 }
            && ConfigManager.Instance.ItemDataMap.ContainsKey(item.itemId);
    }
}
