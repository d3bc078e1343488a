using Engine.Entities;
using Thornveil.Network;
using ThornveilBuffComponent;
using ThornveilPlayerComponent;

namespace Thornveil.Tests;

public class TickTests : RoomFixture
{
    [Fact]
    public void AGuestMovesAndHealsOnlyHimself()
    {
        BecomeHost();
        var ann = Admit("ann");
        StandStill();
        var hostsPlace = Entities.Get<Position>(Player).XY;
        Entities.Get<PlayerInfomationComponent>(ann.Player).hp = 30;

        // He came with 60: a fall in the figure that he reports counts for nothing, a rise in full.
        foreach (var (told, believed) in new[] { (50, 30), (65, 45), (65, 45), (9999, ConfigManager.Instance.PlayerData.Hp) })
        {
            Say("ann", new C2H_PlayerState(new(ann.UnitId, new(50, 400), default, 0, 0) { Hp = told }));
            Assert.Equal(believed, Entities.Get<PlayerInfomationComponent>(ann.Player).hp);
        }
        Say("ann", new C2H_PlayerState(new(UnitId: 1, new(9, 9), default, 0, 0)));
        Assert.Equal(hostsPlace, Entities.Get<Position>(Player).XY);
        Assert.Equal(new(50, 400), Entities.Get<Position>(ann.Player).XY);
    }

    [Fact]
    public void TheHostTellsOfWhatAPlayerSeesAndOfHealthWhenItChanges()
    {
        BecomeHost();
        var ann = Admit("ann");
        uint near = Units.CreateLocalCreature(ann.SpawnPlace, default, kind: 0);
        uint far = Units.CreateLocalCreature(ann.SpawnPlace, default, kind: 0);
        Frames(4);
        StandStill();
        Entities.PlaceUnit(ann.Player, new(10, 100));
        Entities.PlaceUnit(Units.GetEntity(near), new(46, 120));
        Entities.PlaceUnit(Units.GetEntity(far), new(46.1f, 100));
        Relay.Sent.Clear();
        Seconds(0.5f);
        EntityStates.SetHp(Entities, Units.GetEntity(near), 3);
        Seconds(0.5f);

        var rows = Heard<H2R_EntityUpdate>().SelectMany(update => update.Rows).ToLookup(row => row.UnitId);
        Assert.Equal((30, 0), (rows[near].Count(), rows[far].Count()));
        Assert.Equal(3, Assert.Single(rows[near], row => row.Is(StateFlags.HasHp)).Hp);
    }

    [Fact]
    public void AllSeeWhoBurnsUntilHeIsOut()
    {
        BecomeHost();
        var ann = Admit("ann");
        foreach (bool burns in new[] { true, false })
        {
            var flags = burns ? StateFlags.Burning : 0;
            Relay.Sent.Clear();
            Say("ann", new C2H_PlayerState(new(ann.UnitId, ann.SpawnPlace, default, 0, 0) { Hp = 60, Flags = flags }));
            Assert.Equal(burns, Entities.Has<BuffBurnCpt>(ann.Player));

            Frames(4);
            var lastRow = Heard<H2R_EntityUpdate>()[^1].Rows.Single(row => row.UnitId == ann.UnitId);
            Assert.Equal(flags, lastRow.Flags & StateFlags.Burning);
        }
    }

    [Fact]
    public void AllSeeTheStarsOverWhoIsStunned()
    {
        BecomeHost();
        var ann = Admit("ann");
        foreach (var flags in new[] { StateFlags.SeesStars, default })
        {
            Relay.Sent.Clear();
            Say("ann", new C2H_PlayerState(new(ann.UnitId, ann.SpawnPlace, default, 0, 0) { Hp = 60, Flags = flags }));
            Frames(6);
            Assert.Equal(flags == default, Entities.Query().All<BuffEffectFollowEntityComponent>().IsEmpty);
            var lastRow = Heard<H2R_EntityUpdate>()[^1].Rows.Single(row => row.UnitId == ann.UnitId);
            Assert.Equal(flags, lastRow.Flags & StateFlags.SeesStars);
        }
    }

    [Fact]
    public void AWalkerWhoIsToldOfEverySecondFrameMovesEvenly()
    {
        const float Speed = 8, Stride = Speed / 60;
        BecomeHost();
        var ann = Admit("ann");
        List<float> places = [];
        for (int frame = 0; frame < 90; frame++)
        {
            var state = new EntityState(ann.UnitId, new(10 + frame * Stride, 500), new(Speed, 0), 0, 0);
            if (frame % 2 == 0 && frame < 60)
                Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(new C2H_PlayerState(state)));
            Frames();
            places.Add(Entities.Get<Position>(ann.Player).XY.X);
        }

        Assert.All(Enumerable.Range(20, 40), frame => Assert.Equal(Stride, places[frame] - places[frame - 1], 0.02 * Stride));

        // Without news he soon stands still.
        Assert.Equal(10 + 58 * Stride, places[^1], tolerance: 1);
        Assert.Equal(places[^2], places[^1], tolerance: 0.001);
    }

    [Fact]
    public void OnAnUnevenLineHeKeepsHisStrideAndStopsWhereHeStopped()
    {
        const float Speed = 8, Stride = Speed / 60, Start = 10;
        const int Stop = 80;
        BecomeHost();
        var ann = Admit("ann");
        var chance = new Random(3);
        var arrivals = Enumerable.Range(0, 60).Select(tick => 2 * tick).ToLookup(sent => sent + chance.Next(3));
        List<float> places = [];
        for (int frame = 0; frame < 110; frame++)
        {
            foreach (int sent in arrivals[frame])
            {
                var place = new Vector2(Start + Math.Min(sent, Stop + 1) * Stride, 500);
                var state = new EntityState(ann.UnitId, place, new(sent <= Stop ? Speed : 0, 0), 0, 0);
                Relay.Post(RelayType.Host, "ann", new MessageCodec().Write(new C2H_PlayerState(state)));
            }
            Frames();
            places.Add(Entities.Get<Position>(ann.Player).XY.X);
        }

        Assert.All(Enumerable.Range(20, 60), frame => Assert.Equal(Stride, places[frame] - places[frame - 1], 0.15 * Stride));
        Assert.Equal(Start + (Stop + 1) * Stride, places[20..].Max(), tolerance: 0.01);
    }
}
