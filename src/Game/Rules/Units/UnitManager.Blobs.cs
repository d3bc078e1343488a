namespace Thornveil;

// The info blobs that are asked for most.
public sealed partial class UnitManager
{
    public const byte CREATURE_STATUE_INFO_FLAG = 83;
    public const byte SUMMON_RISE_INFO_FLAG = 82;

    public static InfoBlob GetDropItemInfo(
        int itemId, int itemCount, short statueCreatureKind = 0, byte statueLoopAnima = 0, bool statueFaceLeft = false) =>
        ItemBlob.Write(new(itemId, itemCount, statueCreatureKind, statueLoopAnima, statueFaceLeft));

    public static InfoBlob GetDropItemInfo(uint itemId, uint itemCount) => GetDropItemInfo((int)itemId, (int)itemCount);

    public static InfoBlob GetDropItemInfo(ItemModel item) => ItemBlob.Write(ItemProxy.ToPile(item));

    public static InfoBlob GetBoundMagicDropInfo(int templateItemId, int itemCount, int boundMagicId) =>
        ItemBlob.Write(new(templateItemId, itemCount, boundMagicId: boundMagicId));

    public static InfoBlob GetCreatureStatueCreateInfo(byte loopAnima, bool faceLeft) =>
        new([CREATURE_STATUE_INFO_FLAG, loopAnima, faceLeft ? (byte)1 : (byte)0, 0]);

    public static InfoBlob GetSummonRiseCreatureInfo() => new([SUMMON_RISE_INFO_FLAG, 1]);

    /// <summary>An archer's arrow; empty when the tables have none.</summary>
    public static InfoBlob BuildCreatureBulletInfo(float damage, TargetType targetType) =>
        ConfigManager.Instance.BulletDataMap.TryGetValue(UnitType.BULLET, out var arrow)
            ? BulletBlob.Of(arrow, damage, DamageType.Physical, targetType).Write()
            : default;

    public static float TryReadMagicStyleBulletVelocityFromInfo(InfoBlob info) => BulletBlob.Read(info).Speed;
}
