namespace Thornveil;

/// <summary>What one piece of a source melts into.</summary>
/// <param name="Temperature">The exact heat that the fuel must have; 0 for any.</param>
/// <param name="Time">World seconds for one piece.</param>
public sealed record FurnaceInfo(int Id, int InputItemId, ItemAmount Output, int Temperature, float Time)
{
    public static readonly FurnaceInfo None = new(0, 0, default, 0, 0);

    public bool WorksAt(int temperature) => Temperature == 0 || Temperature == temperature;

    /// <summary>Many sources have one row for each heat that melts them.</summary>
    public bool IsSameAtAnotherHeat(FurnaceInfo other) => InputItemId == other.InputItemId && Output == other.Output;

    public static FurnaceInfo Parse(TableRow row) => new(
        row["id"].Int(), row["input"][0].Int(), ItemAmount.Parse(row["output"]), row["temperature"].Int(), row["time"].Float());
}

/// <summary>An item that burns; the id is that of the item.</summary>
public sealed record FuelInfo : ITableRecord<FuelInfo>
{
    public int Id { get; init; }

    /// <summary>Shown as one to three flames.</summary>
    public int Temperature { get; init; }

    /// <summary>World seconds for one piece.</summary>
    public float BurnTime { get; init; }

    public static FuelInfo Parse(TableRow row) => new()
    {
        Id = row["id"].Int(),
        Temperature = row["temperature"].Int(),
        BurnTime = row["burnTime"].Float(),
    };
}

public sealed class FuelInfoProvider() : TableProvider<FuelInfo>("FuelData")
{
    public static FuelInfoProvider Instance => XmlFacade.Instance.Get<FuelInfoProvider>();

    /// <summary>What burns for no time is no fuel.</summary>
    public override FuelInfo Get(int id) => base.Get(id) is { BurnTime: > 0 } fuel ? fuel : Table<FuelInfo>.None;

    public bool IsFuel(int itemId) => Get(itemId).Id != 0;
}

public sealed class FurnaceInfoProvider : XmlInfoProvider
{
    List<FurnaceInfo> recipes = [];

    public static FurnaceInfoProvider Instance => XmlFacade.Instance.Get<FurnaceInfoProvider>();

    public override void Init()
    {
        recipes = TableFile.Read("FurnaceData", FurnaceInfo.Parse);

        // What is half made when the fire goes out can be lost.
        foreach (var recipe in recipes)
            foreach (var fuel in FuelInfoProvider.Instance.GetWholeList())
                if (recipe.WorksAt(fuel.Temperature) && recipe.Time > fuel.BurnTime)
                    Debug.LogWarning($"Furnace recipe {recipe.Id} outlasts a piece of fuel {fuel.Id} and may never end.");
    }

    public override void Dispose() => recipes = [];

    /// <summary>The first row that fits.</summary>
    public FurnaceInfo Get(int inputItemId, int temperature) =>
        recipes.Find(recipe => recipe.InputItemId == inputItemId && recipe.WorksAt(temperature)) ?? FurnaceInfo.None;

    public FurnaceInfo Get(int furnaceId) => recipes.Find(recipe => recipe.Id == furnaceId) ?? FurnaceInfo.None;

    public bool ContainInputItemId(int itemId) => recipes.Exists(recipe => recipe.InputItemId == itemId);

    public IReadOnlyList<FurnaceInfo> GetWholeList() => recipes;
}
