namespace Thornveil;

/// <summary>Reports each kill of the local player once.</summary>
[In<BookkeepingGroup>]
public sealed class TaskCreateKillSystem : EntitySystem
{
    [Gate] readonly Query kills = new Query().All<TaskKillCreatureCpt>();

    protected override void OnUpdate()
    {
        foreach (var kill in kills.Snapshot())
        {
            int creatureId = Entities.Get<TaskKillCreatureCpt>(kill).creatureId;
            Entities.Destroy(kill);
            QuestTaskProxy.Report(TaskType.Kill_Npc, creatureId);
        }
    }
}
