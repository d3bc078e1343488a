using ThornveilWorldSystem;

namespace Thornveil.Tests;

/// <summary>Iron takes 10 s and needs coal, which burns 60 s; sand takes 8 s at any heat; wood burns 30 s.</summary>
public sealed class FurnaceTests : GameFixture
{
    const int LavaGel = 40000062;

    FurnaceModel furnace = new(new());

    public FurnaceTests() => World.GetSystem<WorldTimeSystem>().WorldTime = 1000;

    void Wait(float seconds)
    {
        World.GetSystem<WorldTimeSystem>().WorldTime += seconds;
        furnace.CatchUp();
    }

    void ReadFromTile() => furnace = new(new(furnace.CreateTileData().InCode()));

    [Theory]
    [InlineData(IronOre, 20, Coal, 3, 9, 0, 2, true)]
    [InlineData(IronOre, 20, Coal, 3, 125, 12, 0, true)]
    [InlineData(IronOre, 20, Coal, 3, 9000, 18, 0, false)]
    [InlineData(IronOre, 7, Coal, 5, 9000, 7, 3, false)]
    [InlineData(IronOre, 5, Wood, 2, 9000, 0, 0, false)]
    [InlineData(Sand, 20, Wood, 2, 9000, 7, 0, false)]
    public void ItDoesTheSameWorkWatchedAsLeftAlone(
        int source, int sources, int fuel, int fuels, int seconds, int products, int fuelLeft, bool burns)
    {
        foreach (var (step, isInRoom) in new[] { (seconds, false), (0.25f, false), (0.25f, true) })
        {
            furnace = new(new());
            furnace.AddSrc(new(source, sources));
            furnace.AddFuel(new(fuel, fuels));
            ReadFromTile();
            float burnsUntil = furnace.BurnsUntil;
            for (float waited = 0; waited < seconds; waited += step)
            {
                if (isInRoom) ReadFromTile();
                Wait(step);
            }

            Assert.Equal((products, sources - products), (furnace.Output.Count, furnace.Source.Count));
            Assert.Equal((fuelLeft, burns), (furnace.Store.Count, furnace.IsBurning));
            Assert.Equal(burns, FurnaceModel.Now < burnsUntil);
        }
    }

    [Theory]
    [InlineData(Wood, Coal, 10, 20, 6)]
    [InlineData(Coal, Wood, 10, 6, 0)]
    [InlineData(Coal, LavaGel, 10, 20, 7)]
    public void EachPieceBurnsAtItsOwnHeatAlsoWhileNobodyLooks(int first, int then, int stored, int products, int fuelLeft)
    {
        foreach (float step in new[] { 9000, 0.25f })
        {
            furnace = new(new());
            furnace.AddSrc(new(IronOre, 20));
            furnace.AddFuel(new(first, 1));
            furnace.AddFuel(new(then, stored));
            ReadFromTile();
            float burnsUntil = furnace.BurnsUntil, outAt = 0;
            for (float waited = 0; waited < 9000; waited += step)
            {
                Wait(step);
                if (outAt == 0 && !furnace.IsBurning) outAt = FurnaceModel.Now;
            }

            Assert.Equal((products, 20 - products), (furnace.Output.Count, furnace.Source.Count));
            Assert.Equal((fuelLeft, false), (furnace.Store.Count, furnace.IsBurning));
            Assert.InRange(outAt - burnsUntil, 0, step + 1);
        }
    }

    /// <summary>Even when the last one ends together with its fuel. In a room the furnace is read again in each frame.</summary>
    [Theory]
    [InlineData(13, false), InlineData(30, false), InlineData(60, false)]
    [InlineData(13, true), InlineData(30, true), InlineData(60, true)]
    public void APieceOfFuelMakesAllThatItsTimeIsGoodForHoweverLateTheFrames(int framesASecond, bool isInRoom)
    {
        foreach (var recipe in FurnaceInfoProvider.Instance.GetWholeList())
            foreach (var fuel in FuelInfoProvider.Instance.GetWholeList().Where(fuel => recipe.WorksAt(fuel.Temperature)))
            {
                furnace = new(new());
                furnace.AddFuel(new(fuel.Id, 1));
                furnace.AddSrc(new(recipe.InputItemId, 99));
                while (furnace.IsBurning)
                {
                    if (isInRoom) ReadFromTile();
                    Wait(1f / framesASecond);
                }
                int times = (int)(fuel.BurnTime / recipe.Time);
                Assert.Equal(recipe.Output with { Count = times * recipe.Output.Count }, furnace.Output);
            }
    }

    [Fact]
    public void EveryRecipeSmeltsAlsoWhenTheFurnaceIsReadAnewAllTheTimeAsInARoom()
    {
        foreach (var recipe in FurnaceInfoProvider.Instance.GetWholeList())
            foreach (var fuel in FuelInfoProvider.Instance.GetWholeList().Where(fuel => recipe.WorksAt(fuel.Temperature)))
            {
                furnace = new(new());
                furnace.AddFuel(new(fuel.Id, 1));
                furnace.AddSrc(new(recipe.InputItemId, 1));
                for (float waited = 0; waited < recipe.Time + 1; waited += 0.3f)
                {
                    ReadFromTile();
                    Wait(0.3f);
                }
                Assert.Equal(recipe.Output, furnace.Output);
            }
    }

    [Fact]
    public void ProductsThatWaitHoldUpAnotherRecipeAndThatTimeIsLost()
    {
        furnace.AddSrc(new(IronOre, 5));
        furnace.AddFuel(new(Coal, 5));
        Wait(10);
        Assert.Equal(new(IronOre, 4), furnace.AddSrc(new(Sand, 9)));
        Wait(40);
        Assert.Equal((new(IronIngot, 1), new(Sand, 9)), (furnace.Output, furnace.Source));

        furnace.CommitHarvest();
        Wait(9);
        Assert.Equal(new(Glass, 1), furnace.Output);
    }

    [Fact]
    public void GearGoesInAndComesOutAsOnePieceWithItsOwnWear()
    {
        furnace.AddSrc(new(Sword, 57));
        ReadFromTile();
        Assert.Equal(new(Sword, 57), furnace.AddSrc(new(Sword, 90)));
        Assert.Equal(new(Sword, 90), furnace.Source);
    }

    [Theory]
    [InlineData(1000, int.MaxValue, 250)]
    [InlineData(1000, -5, 0)]
    [InlineData(5000, 7, 7)]
    [InlineData(-1, 7, 7)]
    public void AHostBelievesNeitherAHoardNorAnotherTime(float time, int sent, int kept)
    {
        var current = new TileFurnaceExtraData { storeFuelItemId = Coal, storeFuelItemNum = 3 };
        var requested = new TileFurnaceExtraData { storeFuelItemId = Coal, storeFuelItemNum = sent, preOutputTimePoint = time };
        var judged = FurnaceHostSimulator.Judge(current, requested);
        Assert.Equal(kept, judged.storeFuelItemNum);
        Assert.InRange(judged.preOutputTimePoint, 0, 1000);
    }

    [Theory]
    [InlineData(true, 0, 0)]
    [InlineData(false, 299, 1)]
    public void WhatMeltsWhileAGuestsMoveIsUnderWayIsCountedOnce(bool takesOre, int oreLeft, int bars)
    {
        furnace.AddSrc(new(IronOre, 300));
        furnace.AddFuel(new(Coal, 2));
        var seen = new FurnaceModel(furnace.CreateTileData());
        if (takesOre) seen.ClearSrc();
        else seen.ClearFuel();
        Wait(11);

        var judged = FurnaceHostSimulator.Judge(furnace.CreateTileData(), seen.CreateTileData());
        Assert.Equal((oreLeft, bars), (judged.srcItemNum, (int)judged.outputTimes));
    }
}
