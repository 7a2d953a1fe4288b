/*
 * Holds the aiming, range, projectile and clip values of a skill and finds rows by number or by
 * text ID. PostProcess has to run before either lookup, because it fills in missing numbers and
 * builds both static maps. HealsOverTime also depends on the effect table, where it looks up the
 * tick effect.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>A weapon or ability.</summary>
public sealed partial class SkillRow : BaseRow
{
    private static Dictionary<uint, SkillRow> s_rowMap = [];
    private static Dictionary<string, SkillRow> s_rowMapStr = [];

    /// <summary>The row's index in the table if the file gives no value.</summary>
    public uint? SkillID;
    public string ID = "";
    public List<string> Group = [];
    public uint AutoAim;
    public bool? TargetEnemies;
    public SkillAiming.Type Aiming;
    public string? AimingVisualization;
    public float? AimingData;
    public float? AimingSpread;
    public float? VerticalSpread;
    public float? MinRangeDamage;
    public float? MinDamageRange;
    public float? FullDamageRange;
    public float? MinRange;
    public float? MaxRange;
    public float? AimingRange;
    public float? MaxRangeTargetingModifier;
    public float? ArcHeight;
    public float? FlightTime;
    public float Cooldown;
    public float? ProjectileSpeed;
    public uint? ProjectileCount;
    public string? ProjectileSpread;
    public float? ArmingDistance;
    public float? DistanceOffset;
    public uint? ClipSize;
    public float? ShotCooldown;
    public bool? ReloadOnRelease;
    public string? DurationEffect;
    public string? ProcRateEffect;
    public string? TickIntervalEffect;

    /// <summary>
    /// Only null means no clip; a ClipSize of 0 still gives true.
    /// </summary>
    public bool IsRapidFire => ClipSize != null;

    public bool HasClip => ClipSize != null;

    /// <summary>Whether it heals over time. Then its value is the total of all steps.</summary>
    public bool HealsOverTime => TickIntervalEffect is { } tick && EffectRow.Get(tick).ProcAction == EffectsProcAction.Action.HEAL;

    public static SkillRow Get(uint id) => s_rowMap[id];

    /// <summary>
    /// Gives null for a null or unknown ID, where the lookup by number throws.
    /// </summary>
    public static SkillRow? Get(string? id) => id == null ? null : s_rowMapStr.GetValueOrDefault(id);

    public static void PostProcess(DataTable<SkillRow> table)
    {
        // Has to come before the maps, since reading SkillID as a key below throws on null. The
        // row at index 2 gets 2 if it has no number, while a given 7 stays 7.
        for (var i = 0; i < table.Count; i++)
            table[i].SkillID ??= (uint)i;
        s_rowMapStr = Lookup.Map(table, row => row.ID);
        s_rowMap = Lookup.Map(table, row => row.SkillID!.Value);
    }
}
