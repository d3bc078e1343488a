using Engine.Entities;
using ThornveilRenderCameraComponent;
using ThornveilTileComponent;

namespace Thornveil.Tests;

/// <summary>The whole game in a world of air, with a camera that a test moves by hand.</summary>
public abstract class PictureWorld : GameFixture
{
    protected const int Fireplace = 200023;

    protected PictureWorld() : base(height: 128, width: 256) => EnterEmptyWorld();

    protected void LookAt(float column, float row, int frames = 5)
    {
        RenderManager.Instance.CameraPlace = new(column, row);
        Frames(frames);
    }

    protected static Cell Put(int i, int j, int tileId) => Footprint.For(Grid[i, j], tileId).Write();

    protected static Entity PictureOf(Cell cell) => cell.GetOrDefault<RenderTileSignComponent>().entity;

    /// <summary>What would be drawn for the cell in this frame, by whichever render entity.</summary>
    protected List<CellPiece> PiecesOf(Cell cell, bool isWall = false) =>
    [
        .. from picture in Entities.Query().All<CellPictureComponent, CellPiece>().ToList()
           let shown = Entities.Get<CellPictureComponent>(picture)
           where shown.cell == cell.Entity && shown.look.IsWall == isWall
           from piece in Entities.GetList<CellPiece>(picture)
           select piece,
    ];

    protected int Count<T>() where T : struct, IComponent => Entities.Store<T>().Count;
}
