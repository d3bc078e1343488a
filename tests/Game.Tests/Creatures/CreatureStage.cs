using Engine.Entities;
using ThornveilCreatureSystem;
using ThornveilPlayerComponent;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>
/// The whole game in a small world of air with a floor of stone, on which creatures meet a player who stands still.
/// </summary>
public abstract class CreatureStage : GameFixture
{
    /// <summary>The first free row.</summary>
    protected const int Floor = 4;

    protected const int Platform = 100000;

    /// <summary>What sets a species apart must show under the blows that a player deals when he meets it.</summary>
    protected const float BareHand = 5, WoodenPickaxe = 6, WoodenSword = 10, StoneSword = 14, IronSword = 20;

    protected CreatureStage(short width = 96, short height = 48) : base(height, width)
    {
        EnterEmptyWorld();
        foreach (var cell in Grid.Box(0, 0, Floor, width)) Put(cell, Stone);
    }

    protected static void Put(Cell cell, int tileId)
    {
        cell.Write((short)(tileId / 10000), (byte)(tileId % 10000));
        cell.Initialize();
    }

    /// <summary>
    /// Draws on the floor, from the left edge: '#' is stone, '=' a platform, '~' water. Returns where each letter stands; a
    /// letter in lower case is under water.
    /// </summary>
    protected static Dictionary<char, Vector2> Draw(params string[] rows)
    {
        var marks = new Dictionary<char, Vector2>();
        for (int row = 0; row < rows.Length; row++)
            for (int j = 0; j < rows[row].Length; j++)
            {
                var cell = Grid[Floor + rows.Length - 1 - row, j];
                char sign = rows[row][j];
                if (sign == '#') Put(cell, Stone);
                if (sign == '=') Put(cell, Platform);
                if (sign == '~' || char.IsLower(sign)) cell.WriteLiquids(byte.MaxValue, 0);
                if (char.IsLetter(sign)) marks[char.ToUpper(sign)] = cell.Corner + new Vector2(0.5f, 0);
            }

        return marks;
    }

    protected static Entity AddPlayer(Vector2 place) =>
        Born(Units.CreateLocalPlayer(place, Units.BuildLocalPlayerModelSpawnInfo()));
    protected static Entity AddPlayer(float x) => AddPlayer(new Vector2(x, Floor));

    protected Creature Add(int creatureId, Vector2 place, CreateType origin = CreateType.None, InfoBlob info = default)
    {
        var unit = Born(Units.NatureCreateLocalCreature(place, KindOf(creatureId), origin, info));
        return World.GetSystem<CreatureScene>().Find(unit)!.Value;
    }

    protected Creature Add(int creatureId, float x) => Add(creatureId, new Vector2(x, Floor));

    protected static Entity Born(uint unitId)
    {
        Frames(2);
        return Units.GetEntity(unitId);
    }

    protected static short KindOf(int unitIndex) => (short)UnitManager.GetUnitKind(unitIndex);

    protected float PlayerHp
    {
        get => Entities.Get<PlayerInfomationComponent>(Player).hp;
        set => Entities.Get<PlayerInfomationComponent>(Player).hp = value;
    }

    /// <summary>It is felt in the next frame.</summary>
    protected void Hit(Creature victim, float damage, Entity? by = null, float stun = 0) =>
        Entities.GetList<UnitBeAttackBufferData>(victim.Entity)
            .Add(new() { attackerEntity = by ?? Player, damage = damage, stunTime = stun, direction = Vector2.UnitX });

    /// <summary>Angry at the player for longer than any test lasts, from however far away.</summary>
    protected static Creature Enraged(Creature me)
    {
        me.MindOnly(Player, 1_000_000);
        return me;
    }

    protected void AwaitHarmToPlayer(int seconds)
    {
        float before = PlayerHp;
        FramesUntil(() => PlayerHp < before, seconds * 60);
    }

    protected List<ItemUnitComponent> Piles() =>
        Entities.Query().All<ItemUnitComponent>().ToList().ConvertAll(Entities.GetOrDefault<ItemUnitComponent>);
}
