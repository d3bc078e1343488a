namespace Thornveil;

/// <summary>What can be brewed at an alchemy table, always in the same order.</summary>
public sealed class PanelAlchemy : RecipePanel<StationArgs>
{
    protected override int MaxRows => 9;

    protected override IEnumerable<Recipe> Recipes() => RecipeBook.Brews();

    protected override bool IsMadeHere(ItemSourceInfo.SourceType source) => source == ItemSourceInfo.SourceType.Alchemy;

    protected override void OnAppearStart()
    {
        Own(TileLeash.Tie(this, Args.Root));
        base.OnAppearStart();
    }
}
