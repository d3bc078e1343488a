namespace Thornveil;

/// <summary>
/// A place in the grid; it holds nothing itself and costs nothing to make. Beyond the edge of the world a cell is
/// missing: it reads as empty and ignores writes, so a rule can look at <c>cell.Above.Left</c> without asking first.
/// </summary>
public readonly partial record struct Cell(TileGrid Grid, int I, int J)
{
    public bool Exists => (uint)I < (uint)Grid.Height && (uint)J < (uint)Grid.Width;

    /// <summary>Its place in the grid's arrays, if it exists.</summary>
    public int Index => I * Grid.Width + J;

    public Entity Entity => Exists ? new(Grid.Range.First + Index, Grid.Range.Version) : Entity.None;

    /// <summary>The lower left corner, in world units.</summary>
    public Vector2 Corner => new(J, I);

    public Vector2 Center => new(J + 0.5f, I + 0.5f);

    public Cell Above => Offset(1, 0);
    public Cell Below => Offset(-1, 0);
    public Cell Left => Offset(0, -1);
    public Cell Right => Offset(0, 1);

    public short Type => Exists ? Grid.Types[Index].type : default;
    public byte State => Exists ? Grid.States[Index].state : default;
    public byte Shape => Exists ? Grid.Shapes[Index].shape : default;
    public int TileId => ConfigManager.GetTileIdByTypeAndState(Type, State);
    public bool IsEmpty => Type == TileTypeConst.Empty;

    /// <summary>The record of its tile; all zero when the table has none.</summary>
    public TileData Data => Grid.FindRecord(Type, State) ?? Table<TileData>.None;

    public bool IsFullBlock => Exists && Grid.IsFullBlock(Index);

    /// <summary>Level ground: blocks, and the platforms and shut trapdoors that hold only what comes from above.</summary>
    public bool IsFloor => IsFullBlock || Type switch
    {
        TileTypeConst.Platform => State % TileFacingRules.PlatformStatesPerStyle == 0,
        TileTypeConst.Door => Root is { State: TileStateConst.Wooden_Trapdoor } door && !TileDoorShapeData.IsOpen(door.Shape),
        _ => false,
    };

    /// <summary>A player can use or turn its tile. A plant is of use while it bears fruit.</summary>
    public bool IsUsable => Type != TileTypeConst.Platform && Data is { CanInteractive: true } or { VariousShapes: true }
        && (Type != TileTypeConst.Tree || new TileFruitData(Root.ExtraData).HasFruit);

    public short WallType => Exists ? Grid.WallTypes[Index].type : default;
    public byte WallState => Exists ? Grid.WallStates[Index].state : default;
    public int WallId => ConfigManager.GetWallIdByTypeAndState(WallType, WallState);
    public bool HasWall => WallType != WallTypeConst.Empty;

    /// <summary>A wall that can be dug, and is in the way of another.</summary>
    public bool HasBuiltWall => HasWall && !WallTypeConst.IsNaturalBackground(WallType);

    public byte Water => Exists ? Grid.Water[Index].volume : default;
    public byte Lava => Exists ? Grid.Lava[Index].volume : default;

    /// <summary>The cell that speaks for its tile: the root of a large tile, otherwise the cell itself.</summary>
    public Cell Root => TryGet(out TilePartComponent part) ? Grid[part.rootEntity] : this;

    /// <summary>The newest bytes of its tile, even those that still wait to be applied; empty when there are none.</summary>
    public byte[] ExtraData => Root.OwnExtraData ?? [];

    /// <summary>The newest bytes stored on this very cell, as a save wants them; null when it has none.</summary>
    public byte[]? OwnExtraData =>
        GetOrDefault<TileExtraDataChangeComponent>().data ?? GetOrDefault<TileExtraDataComponent>().data;

    /// <summary>A new tile is on its way. A cell takes one change at a time: whoever has another must wait.</summary>
    public bool IsChanging => Has<TileTypeChangeComponent>() || Has<TileStateChangeComponent>();

    /// <summary>A tile is on its way to the cell, perhaps as a part of a large one whose request lies on another cell.</summary>
    public bool IsSpokenFor => Has<TileTypeChangeComponent>() || Has<TilePlaceComponent>() || Has<TileReservedComponent>();

    /// <summary>Its tile cannot simply be overwritten: half of it would stay behind, or what it holds would be lost.</summary>
    public bool MustBeDug => Data.IsCrossTile || OwnExtraData is not null;

    /// <summary>The tile it will have once the change on its way is through.</summary>
    public (short Type, byte State) Effective => (
        TryGet(out TileTypeChangeComponent newType) ? newType.type : Type,
        TryGet(out TileStateChangeComponent newState) ? newState.state : State);

    /// <summary>Likewise the shape.</summary>
    public byte EffectiveShape => TryGet(out TileShapeChangeComponent coming) ? coming.shape : Shape;

    /// <summary>Likewise the wall.</summary>
    public (short Type, byte State) EffectiveWall => (
        TryGet(out WallTypeChangeComponent newType) ? newType.type : WallType,
        TryGet(out WallStateChangeComponent newState) ? newState.state : WallState);

    public byte Held(LiquidKind liquid) => liquid == LiquidKind.Water ? Water : Lava;

    /// <summary>What waits to be folded in by the next step of the liquids; negative after a scoop.</summary>
    public int Poured(LiquidKind liquid) => liquid == LiquidKind.Water
        ? GetOrDefault<LiquidWaterAddBufferData>().volume
        : GetOrDefault<LiquidLavaAddBufferData>().volume;

    /// <summary>What it will hold once that is folded in.</summary>
    public byte EffectiveVolume(LiquidKind liquid) => (byte)Math.Clamp(Held(liquid) + Poured(liquid), 0, byte.MaxValue);

    public Cell Offset(int rows, int columns) => new(Grid, I + rows, J + columns);

    public bool Has<T>() where T : struct, IEntityData => Grid.Entities.Has<T>(Entity);

    public bool TryGet<T>(out T component) where T : struct, IComponent => Grid.Entities.TryGet(Entity, out component);

    public T GetOrDefault<T>() where T : struct, IComponent => Grid.Entities.GetOrDefault<T>(Entity);

    /// <summary>Adds the component at once, or overwrites the one that is there.</summary>
    public void Add<T>(in T component = default) where T : struct, IComponent
    {
        if (Exists) Grid.Entities.Add(Entity, component);
    }

    public bool Remove<T>() where T : struct, IEntityData => Grid.Entities.Remove<T>(Entity);

    /// <summary>Adds or removes a component.</summary>
    public void Mark<T>(bool present, in T component = default) where T : struct, IComponent
    {
        if (present) Add(component);
        else Remove<T>();
    }

    public override string ToString() => $"({I}, {J})";
}
