using ThornveilCreatureComponent;
using ThornveilUnitComponent;
using static Thornveil.CreatureIDConst;

namespace Thornveil.Tests;

public sealed class SpeciesViewTests : CreatureStage
{
    [Fact]
    public void APooledViewIsDressedAnewForEachGhoul()
    {
        AddPlayer(20);
        Frames(60);
        var heads = new HashSet<string?>();
        for (int born = 0; born < 8; born++)
        {
            var ghoul = Add(GHOUL, 28);
            FramesUntil(() => Units.GetGameObject(ghoul.Entity) is not null);
            string? head = Units.GetGameObject(ghoul.Entity)!.Get<CreatureSurfaceController>()!.Renderer.Figure.Outfit["Head"];
            Assert.Equal($"Head_{ghoul.Get<GhoulUnitComponent>().headVariety + 1}", head);
            heads.Add(head);
            ghoul.Add<UnitDestroyComponent>();
            Frames(2);
        }

        Assert.True(heads.Count > 1);
    }
}
