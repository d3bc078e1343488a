namespace Thornveil;

/// <summary>The resource paths of the pictures of items, and of those of the interface.</summary>
public static class AtlasName
{
    public const string Item = "Thornveil/Image/Atlas/ItemAtlas", UI1 = "Thornveil/Image/Atlas/UI1Atlas";
}
