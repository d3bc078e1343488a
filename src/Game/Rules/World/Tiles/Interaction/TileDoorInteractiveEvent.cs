using Thornveil.Network;

namespace Thornveil;

public sealed class TileDoorInteractiveEvent(Cell root) : TileInteractiveEventBase(root)
{
    // The sounds of closing; that of opening has the next id.
    const int GateAudio = 14, IronAudio = 103, WoodAudio = 163;

    /// <summary>As it will stand once the last push has come through.</summary>
    TileDoorShapeData Leaf => new(Root.EffectiveShape);

    public override void InteractiveEvent()
    {
        byte shape = Swing(Leaf with { isOpen = !Leaf.isOpen });
        PlayDoorAudio(shape);
    }

    public override void ShapeEvent() => Swing(Leaf with { faceLeft = !Leaf.faceLeft });

    /// <summary>Each door has a voice of its own: the variation of its sound depends on its cell alone.</summary>
    public void PlayDoorAudio(byte newShape)
    {
        int closing = Root.State switch
        {
            2 or TileStateConst.Barn_Door => GateAudio,
            TileStateConst.Iron_Door => IronAudio,
            _ => WoodAudio,
        };
        int audioId = TileDoorShapeData.IsOpen(newShape) ? closing + 1 : closing;
        var voice = new XorShift32((uint)Root.Entity.Index + 1);
        Sound3DCreateEvent.Post(Root.Grid.Entities, audioId, Root.Center, ref voice);
    }

    byte Swing(TileDoorShapeData leaf)
    {
        Root.Add(new TileShapeChangeComponent(leaf.GetShape()));
        DoorShapeNetUtil.ReportDoorShapeChange(Root, leaf.GetShape());
        return leaf.GetShape();
    }
}
