using Engine.Storage;
using Engine.Time;

namespace Thornveil;

/// <summary>
/// The folders and files of the archive, which holds every world and character. docs/saves.md shows their bytes.
/// </summary>
public static class SaveConst
{
    public const string worldSavName = "world.sav";
    public const string weatherSavName = "weather.sav";
    public const string blockSavName = "block.sav";
    public const string miniMapSavName = "miniMap.sav";
    public const string rootSavName = "root.sav";
    public const string shapeSavName = "shape.sav";
    public const string extraILSavName = "extraIL.sav";
    public const string extraSavName = "extra.sav";
    public const string fixSavName = "fix.sav";
    public const string fixExtraSavName = "fixExtra.sav";
    public const string creatureSavName = "creature.sav";
    public const string itemSavName = "item.sav";
    public const string birthPosSavName = "birthPos.sav";
    public const string resurrectionPosSavName = "resurrectionPos.sav";
    public const string groundHeightSavName = "groundHeight.sav";
    public const string playerMadeSavName = "playerMade.sav";

    public const string playerSavName = "player.sav";
    public const string inventorySavName = "inventory.sav";
    public const string magicSavName = "magic.sav";
    public const string taskSavName = "task.sav";

    public const string moneySavName = "money.sav";
    public const string archiveZipFileName = "Archives.zip";

    public const int BLOCK_EACH_BYTE_COUNT = 8;
    public const int MINIMAP_EACH_BYTE_COUNT = 3;
    public const int ROOT_EACH_BYTE_COUNT = 1;
    public const int SHAPE_EACH_BYTE_COUNT = 1;
    public const int EXTRAIL_EACH_BYTE_COUNT = 8;
    public const int FIX_EACH_BYTE_COUNT = 17;
    public const int FIX_EXTRA_EACH_BYTE_COUNT = 12;
    public const int CREATURE_EACH_BYTE_COUNT = 512;
    public const int ITEM_EACH_BYTE_COUNT = 64;
    public const int BIRTHPOS_EACH_BYTE_COUNT = 16;
    public const int RESURRECTIONPOS_EACH_BYTE_COUNT = BIRTHPOS_EACH_BYTE_COUNT;
    public const int GROUND_HEIGHT_EACH_BYTE_COUNT = 2;

    const float MaxSlowdown = 4;

    public static string archivePath => DataFolder.PathOf("Archives");
    public static string worldFolderPath => Path.Combine(archivePath, "World");
    public static string playerFolderPath => Path.Combine(archivePath, "Player");
    public static string backUpFolderPath => Path.Combine(archivePath, "BackUp");

    /// <summary>A frame twice as long as the target halves the batch; none cuts it below a quarter.</summary>
    public static int GetAdaptiveTileBatch(int baseline, float targetFrameSeconds, int minBatch) =>
        Math.Max(minBatch, (int)(baseline / Math.Clamp(Clock.UnscaledDelta / targetFrameSeconds, 1, MaxSlowdown)));
}
