using System.Xml.Linq;
using Engine.Resources;

namespace Engine.Animation;

/// <summary>Turns a &lt;rig&gt; into a <see cref="Rig"/>: all of its family, then what it says itself.</summary>
static class RigReader
{
    public static Rig Read(XElement source, Rig? family)
    {
        var dressedLike = source.Read("bare", false) ? null : family;

        List<Bone> bones = [.. family?.Bones ?? []];
        foreach (var element in source.Elements("bone")) PutBone(element, bones);

        List<Slot> slots = [.. dressedLike?.Slots ?? []];
        foreach (var element in source.Elements("slot")) PutSlot(element, slots, bones);

        var skins = dressedLike?.Skins.ToDictionary() ?? [];
        foreach (var skin in source.Elements("skin"))
            skins[skin.Required("name")] = [.. skin.Elements("slot").Select(ReadSkinPart)];

        var boxes = family?.OwnBoxes.ToDictionary() ?? [];
        foreach (var picture in source.Elements("picture"))
            boxes[(picture.Required("slot"), picture.Required("name"))] = picture.Read("box", AnimationXml.Box, default);

        return new()
        {
            Name = source.Required("name"),
            Family = family,
            Pictures = source.Read("pictures", FolderOf, family?.Pictures ?? ""),
            Scale = source.Read("scale", family?.Scale ?? 1),
            Bones = [.. bones],
            Slots = [.. slots],
            Skins = skins,
            OwnBoxes = boxes,
        };
    }

    /// <summary>Pictures lie beside the rigs, unless the name is that of a content folder of its own.</summary>
    static string FolderOf(string pictures) =>
        Directory.Exists(ContentFolder.PathOf(pictures)) ? pictures : $"{Rigs.Folder}/{pictures}";

    static void PutBone(XElement element, List<Bone> bones)
    {
        string name = element.Required("name");
        if (!bones.Exists(bone => bone.Name == name)) bones.Add(new(name));
        int index = IndexOf(name, bones);
        var old = bones[index];
        var spring = element.Read(
            "follow", text => text == "no" ? Vector2.Zero : AnimationXml.Pair(text), new(old.Stiffness, old.Damping));
        bones[index] = old with
        {
            Parent = element.Read("in", parent => IndexOf(parent, bones[..index]), old.Parent),
            Joint = element.Read("at", AnimationXml.Pair, old.Joint),
            Tip = element.Read("tip", AnimationXml.Pair, old.Tip),
            Turn = element.Read("turn", old.Turn),
            Size = element.Read("size", AnimationXml.Pair, old.Size),
            Soles = element.Read("soles", text => [.. text.Split(' ').Select(AnimationXml.Pair)], old.Soles),
            Stiffness = spring.X,
            Damping = spring.Y,
        };
    }

    static void PutSlot(XElement element, List<Slot> slots, List<Bone> bones)
    {
        string name = element.Required("name");
        if (!slots.Exists(slot => slot.Name == name))
        {
            int under = element.Read("under", other => IndexOf(other, slots), slots.Count);
            slots.Insert(element.Read("over", other => IndexOf(other, slots) + 1, under), new(name));
        }
        int index = IndexOf(name, slots);
        var old = slots[index];
        slots[index] = old with
        {
            Bone = element.Read("bone", bone => IndexOf(bone, bones), old.Bone),
            Box = element.Read("box", AnimationXml.Box, old.Box),
            Picture = element.Read("show", AnimationXml.NameOrNone, old.Picture),
            Tint = element.Read("tint", Color.Parse, old.Tint),
            Alpha = element.Read("alpha", old.Alpha),
            Cuts = element.Word("cuts") ?? old.Cuts,
        };
    }

    static SkinPart ReadSkinPart(XElement slot) =>
        new(slot.Required("name"), slot.Word("show"), slot.Read<Color?>("tint", text => Color.Parse(text), null));

    static int IndexOf(string name, List<Bone> bones) => Found(bones.FindIndex(bone => bone.Name == name), name);

    static int IndexOf(string name, List<Slot> slots) => Found(slots.FindIndex(slot => slot.Name == name), name);

    static int Found(int index, string name) =>
        index >= 0 ? index : throw new FormatException($"\"{name}\" must be listed earlier.");
}
