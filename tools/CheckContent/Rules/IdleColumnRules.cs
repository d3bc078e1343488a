namespace CheckContent;

/// <summary>Columns that the game reads and never acts on. Whoever fills one in expects something that will not happen.</summary>
sealed class IdleColumnRules : IRules
{
    public void Check(Inspection content)
    {
        content.ForEach<PlayerData>((player, row) =>
            content.Require(player.Hpregen == 0, row["Hpregen"], "has no effect: only buffs and beds heal"));
        content.ForEach<BulletData>((bullet, row) =>
            content.Require(bullet.Buffs.Count == 0, row["buff"], "has no effect: bullets give no buffs from this table"));
        content.ForEach<CreatureSkillData>((skill, row) =>
        {
            content.Require(skill.HealAmount == 0, row.Optional("healAmount"), "has no effect: a skill heals through buffID");
            content.Require(skill.Duration == 0, row.Optional("duration"), "has no effect: buffDuration counts");
        });
    }
}
