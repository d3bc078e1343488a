using System.Text;
using Engine.Entities;
using ThornveilCreatureComponent;
using ThornveilPlayerSystem;
using ThornveilTileComponent;
using ThornveilUnitComponent;
using ThornveilWorldSystem;

namespace Thornveil.Tests;

/// <summary>People's worlds outlive versions. These read a real save with a reader and numbers of their own.</summary>
public class SaveLayoutTests
{
    [Fact]
    public void TheCellFiles()
    {
        using var game = new WorldFixture();
        var grid = Grid;
        var map = MiniMapSystem.oldWorldColorArray;
        game.StandStill();
        Array.Clear(map);
        map[700] = new(1, 2, 3);
        game.Save();

        Reader block = World("block"), colors = World("miniMap"), roots = World("root"), shapes = World("shape");
        Reader index = World("extraIL"), extra = World("extra"), ground = World("groundHeight");
        foreach (var cell in grid.Box(0, 0, grid.Height, grid.Width))
        {
            block.Next(2, cell.Type).Next(1, cell.State).Next(2, cell.WallType).Next(1, cell.WallState);
            block.Next(1, cell.Water).Next(1, cell.Lava);
            colors.Next(3, cell.Index == 700 ? 0x010203 : 0);
            roots.Next(1, cell.Has<TileRootComponent>() ? 1 : 0);
            shapes.Next(1, cell.Shape);
            byte[] bytes = cell.OwnExtraData ?? [];
            index.Next(4, bytes.Length == 0 ? 0 : extra.At).Next(4, bytes.Length);
            extra.Bytes(bytes);
        }
        foreach (ushort row in TileManager.groundHeightArray) ground.Next(2, row);
        Assert.Equal((true, 2 * grid.Width), (extra.At > 0, ground.At));
        Array.ForEach([block, colors, roots, shapes, index, extra, ground, World("fix")], file => file.End());
        World("fixExtra").Next(4, 0).End();

        game.Saves.SaveGame();
        Frames();
        foreach (int k in (int[])[700, 701])
        {
            grid[k].Write(0x0102, 3);
            grid[k].WriteWall(0x0405, 6);
            grid[k].WriteLiquids(7, 8);
            grid[k].Add(new TileShapeComponent(9));
            grid[k].Add(new TileExtraDataComponent([0xAB, (byte)k]));
        }
        grid[700].Add<TileRootComponent>();
        game.Saves.FinishNow();
        World("fix").Next(4, 700).Next(8, 0x0102_03_0405_06_07_08).Next(1, 1).Next(1, 9).Next(3, 0x010203)
            .Next(4, 701).Next(8, 0x0102_03_0405_06_07_08).Next(1, 0).Next(1, 9).Next(3, 0).End();
        World("fixExtra").Next(4, 2).Next(4, 700).Next(4, 28).Next(4, 2).Next(4, 701).Next(4, 30).Next(4, 2)
            .Bytes([0xAB, 700 % 256, 0xAB, 701 % 256]).End();
    }

    [Fact]
    public void TheSmallFilesOfAWorld()
    {
        using var game = new WorldFixture(128, 128);
        var units = UnitManager.Instance;
        var world = WorldCtrl.Instance;
        var entities = game.Entities;
        foreach (var unit in units.Units.Values.Where(unit => unit != Player).ToList()) entities.Destroy(unit);
        WorldGeneration.WorldBuildingEntitySpawnCoordinator.Reset();
        var species = ConfigManager.Instance.CreatureDataMap.Values.First();
        short kind = (short)UnitManager.GetUnitKind(species.Id);
        uint id = units.CreateLocalCreature(new(60, 120), CreatureBlob.Write(hp: 2.5f), kind);
        units.MarkMapEntityPersistent(id);
        Frames(3);
        game.World.GetSystem<SimulationGroup>().Enabled = false;

        var creature = units.GetEntity(id);
        entities.Get<Position>(creature).XY = new(12.375f, 100);
        entities.Add<NatureCreatureComponent>(creature);
        entities.Add(creature, new CreatureNestTileComponent(Grid[3, 4].Entity));
        entities.Add(creature, new PrisonedInContainerComponent(5, 6));
        entities.Add(creature, new MountableCreatureComponent(isSaddled: 1, saddleId: 77, default));

        // With the simulation off these stay in the queue, as do those that are made in a save's last frame.
        units.MarkMapEntityPersistent(units.CreateLocalCreature(new(1, 2), default, kind));
        units.CreateLocalItem(new(0.5f, 90), UnitManager.GetDropItemInfo(Brick, 17));
        world.WorldInfo = world.WorldInfo with { seed = 0xF0000009, difficult = 2, mapType = 3, worldGroundI = 320 };
        game.World.GetSystem<WorldTimeSystem>().WorldTime = 1534.5f;
        CurrentWorld.Instance.ResetSpawnPoints(tileI: 100, tileJ: 2);
        CurrentWorld.Instance.SetLocalPlayerSpawnPointTiles(tileI: 7, tileJ: 8);
        game.Save();

        // What the backup leaves out would stay as it is when the rest goes back to the save before.
        string home = ArchiveFolder.OfWorld(WorldFixture.WorldName);
        Assert.Equal(Directory.GetFiles(home).Order(), WorldBackUp.FilesIn(home).Select(file => file.FullName).Order());

        World("world").Next(4, 0xF0000009).Next(1, 2).Next(4, 3).Float(1234.5).Next(2, 320).Now().End();
        World("creature").Float(12.375).Float(100).Next(1, 2).Next(2, kind).Float(2.5)
            .Next(2, 3).Next(2, 4).Next(2, 5).Next(2, 6).Next(1, 1).Next(4, 77).Next(1, 1).Bytes(new byte[483])
            .Float(1).Float(2).Next(1, 0).Next(2, kind).Float(species.Hp).Next(8, -1).Next(5, 0).Next(1, 1).Bytes(new byte[483])
            .End();
        World("item").Float(0.5).Float(90).Next(2, 0).Next(4, Brick).Next(4, 17).Bytes(new byte[46]).End();
        long player = game.World.GetSystem<PlayerDataSystem>().PlayerModel!.id;
        foreach (string name in (string[])["birthPos", "resurrectionPos"])
            World(name).Next(8, 0).Float(2).Float(100).Next(8, player).Float(8).Float(7).End();
    }

    [Fact]
    public void TheFilesOfACharacterAndTheMoney()
    {
        using var game = new GameFixture();
        ThornveilSaveSystem.SavePlayerSav(new()
        {
            id = 42,
            characterName = "旅a",
            genderType = GenderType.F,
            hairColorType = HairColorType.Red,
            hairstyleType = HairstyleType.F_2,
            eyeColorType = EyeColorType.Green,
            useTime = 9,
            hp = 1,
            hpMax = 2,
            mp = 3,
            mpMax = 4,
            weapon = 1,
            weaponCount = 2,
            hat = 3,
            hatCount = 4,
            cloth = 5,
            clothCount = 6,
            shoes = 7,
            shoesCount = 8,
            accessory = 9,
            accessoryCount = 10,
        });
        var bag = ItemProxy.Instance;
        var magic = ConfigManager.Instance.MagicDataMap.Values.First();
        bag.SetItem(34, ItemProxy.CreateItem(Brick, 99));
        bag.ItemSelectItemIndex = 34;
        MagicProxy.Instance.Restore([new(magic.Kind, magic.Id, Charges: 2, RechargeTime: 5)]);
        ThornveilSaveSystem.SavePlayerInventory(42);
        ThornveilSaveSystem.SavePlayerMagic(42);
        ThornveilSaveSystem.SaveMoney(1, 2, 3);

        var player = new Reader("Player/42/player").Next(4, 4).Bytes(Encoding.UTF8.GetBytes("旅a"))
            .Next(1, 1).Next(4, 6).Next(4, 102).Next(4, 3).Now().Next(4, 9).Float(1).Float(2).Float(3).Float(4);
        Enumerable.Range(1, 10).Aggregate(player, (file, gear) => file.Next(4, gear)).End();
        new Reader("Player/42/inventory").Next(4, 2).Bytes(new byte[34 * 12]).Next(4, Brick).Next(4, 99).Next(4, 0)
            .Next(2, 34).Next(2, 0xFFFF).End();
        new Reader("Player/42/magic").Next(2, 1).Next(2, magic.Kind).Next(4, magic.Id).Next(4, 2).Next(4, 5).End();
        new Reader("money").Next(4, 1).Next(4, 2).Next(4, 3).End();
        Assert.Equal((1, 2, 3), ThornveilLoadSystem.LoadMoney());
    }

    static Reader World(string name) => new($"World/{WorldFixture.WorldName}/{name}");

    /// <summary>Each call says what must come next in the file.</summary>
    sealed class Reader(string name)
    {
        readonly byte[] file = File.ReadAllBytes(Engine.Storage.DataFolder.PathOf($"Archives/{name}.sav"));

        public int At { get; private set; }

        public Reader Next(int length, long expected) => Check(BigEndian(length), expected);

        public Reader Bytes(byte[] expected) => expected.Aggregate(this, (_, value) => Next(1, value));

        public Reader Now() => Check((DateTimeOffset.UtcNow.ToUnixTimeSeconds() - BigEndian(4)) / 60, 0);

        /// <summary>A sign, 126 plus the number of digits before the point, and 23 digits with no hidden one.</summary>
        public Reader Float(double expected)
        {
            long word = BigEndian(4);
            int wholeDigits = Math.Max(0, (int)(word >> 23 & 0xFF) - 126);
            return Check(Math.ScaleB(word & 0x7FFFFF, wholeDigits - 23) * (word >> 31 == 0 ? 1 : -1), expected);
        }

        public void End() => Check(file.Length, At);

        long BigEndian(int length) => file[At..(At += length)].Aggregate(0L, (value, next) => value << 8 | next);

        Reader Check<T>(T found, T expected) where T : IEquatable<T>
        {
            if (!found.Equals(expected)) Assert.Fail($"{name}.sav has {found} instead of {expected} before byte {At}.");
            return this;
        }
    }
}
