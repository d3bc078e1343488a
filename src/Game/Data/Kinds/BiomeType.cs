namespace Thornveil;

public enum BiomeType : byte { Coast, Savanna, Jungle, SnowMountain, UnderGround, InSideSnowMountain, Hell, SkyIsland }
