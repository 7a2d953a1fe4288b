using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Client.Items;

/// <summary>Shows an item's stats beside those that it would have after a change, such as the next level.</summary>
public sealed class ItemFigures : Behaviour
{
    /// <summary>The value bar starts at this share of the weakest stage's value: if it started at 0, all bars would look alike.</summary>
    private const float BarBegin = 0.85f;

    private static readonly Stat.StatType[] s_stats = Enum.GetValues<Stat.StatType>();

    [Bound] private Stat m_mainStat = null!;
    [Bound] private Stat m_nextLevelStat = null!;
    [Bound] private SceneObject m_nextLevelGroup = null!;
    [Bound] private List<Stat> m_stats = [];
    [Bound] private List<Stat> m_nextStats = [];
    [Bound] private Gauge m_valueBar = null!;

    /// <summary>The current value, and the highest one that the item's last stage can reach.</summary>
    [Bound] private Label m_valueProgress = null!;
    [Bound] private SceneObject m_markers = null!;
    [Bound] private SceneObject m_marker = null!;
    [Bound] private Label m_gearScore = null!;
    [Bound] private Label m_gain = null!;
    [Bound] private Animator m_leap = null!;
    private (uint Item, float Value)? m_shown;

    public Stat MainStat => m_mainStat;

    /// <summary>Forgets the value shown last, so that the next one isn't animated as a change.</summary>
    public void ForgetShownValue() => m_shown = null;

    /// <param name="next">The item as it would be after the change; null to show only the current stats.</param>
    public void Prepare(InventoryItem item, InventoryItem? next)
    {
        m_mainStat.Object.Active = AddStat(m_mainStat, null, item, null, Stat.StatType.PRIMARY);
        var value = ValueOf(item);
        m_nextLevelGroup.Active = next != null && ValueOf(next) != value && AddStat(m_nextLevelStat, null, next, null, Stat.StatType.PRIMARY);
        if (next != null)
            m_nextLevelStat.Tint(Colour.Parse(CompareStat(Stat.StatType.PRIMARY, ValueOf(next), value) < 0 ? "loss" : "gain"));
        m_gearScore.Text = ((int)MathF.Floor(item.GearScoreWithPerks)).ToString();
        ShowBar(item, value, next == null ? value : ValueOf(next));

        var count = 0;
        foreach (var type in GetShownStats(item))
        {
            if (type != Stat.StatType.PRIMARY && count < m_stats.Count && AddStat(m_stats[count], m_nextStats[count], item, next, type))
                count++;
        }
        for (var i = 0; i < m_stats.Count; i++)
            m_stats[i].Object.Active = i < count;
        AnimateChange(item, value);
    }

    /// <summary>Animates the main value if it has changed since it was last shown for the same item, and shows the difference.</summary>
    private void AnimateChange(InventoryItem item, float value)
    {
        if (m_shown is { } shown && shown.Item == item.TemporaryID && shown.Value != value)
        {
            var change = value - shown.Value;
            var format = item.ItemData.ValueName + (change > 0 ? "_DELTA_PROGRESS" : "_VALUE_ONLY");
            m_gain.SetText(() => TextLocalizer.Fill(Localization.Instance.Get(format), [change]));
            m_gain.Colour = Colour.Parse(change > 0 ? "gain" : "loss");
            m_leap.SetTrigger("leap");
        }
        m_shown = (item.TemporaryID, value);
    }

    /// <summary>An item's main value, truncated to an integer if it is shown so.</summary>
    /// <param name="xp">Experience to use instead of the item's own.</param>
    public static float ValueOf(InventoryItem item, uint? xp = null)
    {
        var value = ItemSystem.ComputeStatEx(Attribute.BASE_VALUE, item, null, xp)?.FinalValue ?? 0;
        return item.ItemData.TruncateToInteger ? MathF.Truncate(value) : value;
    }

    /// <summary>Fills the value bar to the current value and marks the gain, with a band for the range of values that each stage can have.</summary>
    private void ShowBar(InventoryItem item, float now, float next)
    {
        var stages = item.ItemData.ItemEvoPath.Select(BaseItemRow.GetRow<ItemRow>).OfType<ItemRow>().ToList();
        var best = BaseItemRow.GetRow<ItemRow>(item.ItemData.ValueGroupMaxItem) is { } most ? ValueOf(item.CopyWith(most.ID), int.MaxValue) : now;
        var first = stages.Count == 0 ? 0 : ValueOf(item.CopyWith(stages[0].ID), 0) * BarBegin;
        float Share(float value) => best <= first ? 1 : Math.Clamp((value - first) / (best - first), 0, 1);
        m_valueBar.Jump(Share(now));
        m_valueBar.Gain = Share(next) - Share(now);
        m_valueProgress.SetText(() => TextLocalizer.Fill(Localization.Instance.Get(item.ItemData.ValueName + "_PROGRESS"), [now, best, best]));
        m_markers.DestroyImmediateChildren();
        foreach (var stage in stages)
        {
            var marker = m_marker.Copy(m_markers);
            marker.Active = true;
            var asStage = item.CopyWith(stage.ID);
            (marker.Rect.AnchorMin, marker.Rect.AnchorMax) = (new Vector2(Share(ValueOf(asStage, 0)), 0), new Vector2(Share(ValueOf(asStage, int.MaxValue)), 1));
            (marker.Rect.OffsetMin, marker.Rect.OffsetMax) = (Vector2.Zero, Vector2.Zero);
            marker.Children[0].Require<Image>().Sprite = ItemStages.DotsOf(stage);
        }
    }

    /// <summary>Compares two values of a stat. Positive if the first is better, which for some stats is the lower one.</summary>
    public static int CompareStat(Stat.StatType type, float value, float reference) => type switch
    {
        Stat.StatType.PRIMARY => MathF.Abs(value).CompareTo(MathF.Abs(reference)),
        Stat.StatType.COOLDOWN => reference.CompareTo(value),
        _ => value.CompareTo(reference),
    };

    private static ItemSystem.Stat? Compute(InventoryItem item, Stat.StatType type) =>
        type == Stat.StatType.CHARGEBACK_CAP ? ItemSystem.ChargeBackCapStat(item) : ItemSystem.ComputeStatEx(Stat.GetAttribute(type), item, itemTypeId: null, expOverride: null);

    /// <summary>The stats that are shown for an item, the main value first.</summary>
    public static IEnumerable<Stat.StatType> GetShownStats(InventoryItem item)
    {
        var row = item.ItemData;
        var isRich = row.Type == Data.ItemType.Type.SKILL || row.Reflection > 0 || row.ChargeBackStore > 0;
        return s_stats.Where(type => (isRich || type == Stat.StatType.PRIMARY) && Find(item, type) != null);
    }

    private static ItemSystem.Stat? Find(InventoryItem item, Stat.StatType type)
    {
        var row = item.ItemData;
        if (type == Stat.StatType.CHARGEBACK_CAP && !(row.ChargeBackCap > 0) || type == Stat.StatType.CHARGEBACK_STORE && !(row.ChargeBackStore > 0)
            || row.Type == Data.ItemType.Type.STAT && type is not (Stat.StatType.PRIMARY or Stat.StatType.REFLECTION or Stat.StatType.CHARGEBACK_STORE or Stat.StatType.CHARGEBACK_CAP))
            return null;
        // Ships have some of these; an item has none.
        if (Stat.GetAttribute(type) is Attribute.SPEED or Attribute.HIT_POINTS or Attribute.DEFENCE or Attribute.AGILITY or Attribute.TURRET_ANGULAR_VELOCITY)
            return null;
        if (Compute(item, type) is not { } found || type switch
        {
            Stat.StatType.COOLDOWN or Stat.StatType.MAX_RANGE or Stat.StatType.PROC_RATE => found.FinalValue == 0,
            Stat.StatType.PROJECTILE_COUNT or Stat.StatType.CLIP_SIZE => found.FinalValue <= 1,
            // Not if the item's main value shows it already.
            Stat.StatType.REFLECTION => !(row.Reflection > 0) || row.ValueName == "VALUE_REFLECT",
            Stat.StatType.CHARGEBACK_CAP => row.ValueName == "VALUE_CHARGE",
            Stat.StatType.DPS => item.Skill?.Group.Contains("WEAPON") != true,
            _ => false,
        })
            return null;
        return found;
    }

    private static bool AddStat(Stat stat, Stat? nextStat, InventoryItem item, InventoryItem? next, Stat.StatType type)
    {
        if (Find(item, type) is not { } found)
            return false;
        stat.Prepare(item, type, found, null);
        if (nextStat == null)
            return true;
        nextStat.Object.Active = next != null;
        if (next != null && Compute(next, type) is { } coming)
        {
            nextStat.Prepare(next, type, coming, null);
            var better = CompareStat(type, nextStat.FinalValue, stat.FinalValue);
            nextStat.Tint(Colour.Parse(better > 0 ? "gain" : better < 0 ? "loss" : "soft"));
        }
        return true;
    }
}
