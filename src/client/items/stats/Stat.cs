/*
 * Displays a single figure with its icon, name and tooltip. The Prepare overloads store what to
 * show and call Refresh, which obtains the stat, limits it to the ship's maximum, rounds it where
 * needed and writes the text, colour and tooltip. OnEnable and a change of the crew's talents lead
 * to Refresh again, so it works only from the stored fields. PrepareRaw bypasses the calculation
 * and writes a given number directly. FinalValue holds the number behind the text for other code
 * to read.
 */
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Client.Items;

/// <summary>Shows one stat of a thing with its icon, name and value.</summary>
public sealed class Stat : Behaviour
{
    public enum StatType
    {
        PRIMARY,
        COOLDOWN,
        MAX_RANGE,
        PROJECTILE_SPEED,
        PROJECTILE_COUNT,
        PROC_RATE,
        DURATION,
        SPEED,
        HIT_POINTS,
        DEFENCE,
        AGILITY,
        TURRET_ANGULAR_VELOCITY,
        BLAST_RADIUS,
        AIMING_SPREAD,
        CLIP_SIZE,
        REFLECTION,
        CHARGEBACK_STORE,
        CHARGEBACK_CAP,
        DPS,
    }

    private sealed record StatEntry(Attribute Attr, string Sprite, string Tip, string Format, string Name);

    /// <summary>
    /// Refresh and GetAttribute index this without a check, so a new StatType needs an entry or
    /// they throw. Several types can share an attribute: CHARGEBACK_STORE reads REFLECTION, and DPS
    /// starts from BASE_VALUE. The blanks of PRIMARY are filled in from the item's row in Refresh.
    /// </summary>
    private static readonly Dictionary<StatType, StatEntry> s_entries = new()
    {
        [StatType.PRIMARY] = new(Attribute.BASE_VALUE, "", "TOOLTIP_STAT_PRIMARY", "", ""),
        [StatType.COOLDOWN] = new(Attribute.COOLDOWN, "stat_cooldown", "TOOLTIP_STAT_COOLDOWN", "STAT_SECONDS", "STAT_NAME_COOLDOWN"),
        [StatType.MAX_RANGE] = new(Attribute.MAX_RANGE, "stat_range", "TOOLTIP_STAT_RANGE", "STAT_DISTANCE", "STAT_NAME_RANGE"),
        [StatType.PROJECTILE_SPEED] = new(Attribute.PROJECTILE_SPEED, "stat_projectileSpeed", "TOOLTIP_STAT_PROJECTILE_SPEED", "STAT_PROJECTILE_SPEED", "STAT_NAME_PROJECTILE_SPEED"),
        [StatType.PROJECTILE_COUNT] = new(Attribute.PROJECTILE_COUNT, "stat_projectiles", "TOOLTIP_STAT_PROJECTILE_COUNT", "STAT_DISTANCE", "STAT_NAME_PROJECTILE_COUNT"),
        [StatType.PROC_RATE] = new(Attribute.PROC_RATE, "stat_crit", "TOOLTIP_STAT_CRIT", "STAT_CRIT", "STAT_NAME_CRIT"),
        [StatType.DURATION] = new(Attribute.DURATION, "stat_duration", "TOOLTIP_STAT_DURATION", "STAT_DURATION", "STAT_NAME_DURATION"),
        [StatType.SPEED] = new(Attribute.SPEED, "stat_speed", "TOOLTIP_STAT_SPEED", "STAT_SPEED", "STAT_NAME_SPEED"),
        [StatType.HIT_POINTS] = new(Attribute.HIT_POINTS, "stat_health", "TOOLTIP_STAT_HEALTH", "STAT_HEALTH", "STAT_NAME_HEALTH"),
        [StatType.DEFENCE] = new(Attribute.DEFENCE, "stat_defence", "TOOLTIP_STAT_DEFENCE", "STAT_DEFENCE", "STAT_NAME_DEFENCE"),
        [StatType.AGILITY] = new(Attribute.AGILITY, "stat_agility_ship", "TOOLTIP_STAT_AGILITY_SHIP", "STAT_DEGREES", "STAT_NAME_AGILITY_SHIP"),
        [StatType.TURRET_ANGULAR_VELOCITY] = new(Attribute.TURRET_ANGULAR_VELOCITY, "stat_agility_turret", "TOOLTIP_STAT_AGILITY_TURRET", "STAT_DEGREES", "STAT_NAME_AGILITY_TURRET"),
        [StatType.BLAST_RADIUS] = new(Attribute.BLAST_RADIUS, "stat_radius", "TOOLTIP_STAT_RADIUS", "STAT_DISTANCE", "STAT_NAME_RADIUS"),
        [StatType.AIMING_SPREAD] = new(Attribute.AIMING_SPREAD, "stat_angle", "TOOLTIP_STAT_ANGLE", "STAT_DEGREES", "STAT_NAME_ANGLE"),
        [StatType.CLIP_SIZE] = new(Attribute.CLIP_SIZE, "stat_projectiles", "TOOLTIP_STAT_CLIP_SIZE", "STAT_DISTANCE", "STAT_NAME_CLIP_SIZE"),
        [StatType.REFLECTION] = new(Attribute.REFLECTION, "stat_reflect", "TOOLTIP_STAT_REFLECTION", "STAT_REFLECTION", "STAT_NAME_REFLECTION"),
        [StatType.CHARGEBACK_STORE] = new(Attribute.REFLECTION, "stat_charge_back", "TOOLTIP_STAT_CHARGEBACK_BREAKDOWN", "STAT_CHARGEBACK_STORE", "STAT_NAME_CHARGEBACK_STORE"),
        [StatType.CHARGEBACK_CAP] = new(Attribute.BASE_VALUE, "stat_charge_back", "TOOLTIP_STAT_CAP", "STAT_CAP", "STAT_NAME_CAP"),
        [StatType.DPS] = new(Attribute.BASE_VALUE, "stat_damage", "TOOLTIP_STAT_DPS", "STAT_DPS", "STAT_NAME_DPS"),
    };

    [Bound] private Image? m_icon;
    [Bound] private TextLocalizer? m_name;
    [Bound] private Label? m_value;
    private InventoryItemBase? m_item;
    private uint? m_id;
    private StatType m_type;
    /// <summary>
    /// If set, it is shown as given instead of being computed, so a change of talents does not
    /// alter it.
    /// </summary>
    private ItemSystem.Stat? m_stat;
    private Colour m_color = Colour.White;
    private Colour? m_overrideColor;
    private uint? m_expOverride;

    public float FinalValue { get; private set; }

    public static Attribute GetAttribute(StatType type) => s_entries[type].Attr;

    public void Prepare(InventoryItemBase? item, uint? id, StatType type, ItemSystem.Stat? stat, Colour? overrideColor, uint? expOverride)
    {
        // The label's own colour is read only while no item is set. Afterwards the label may be
        // green or carry an override, which would then be taken for the default.
        if (m_item == null && m_value != null)
            m_color = m_value.Colour;
        (m_item, m_id, m_type, m_stat, m_overrideColor, m_expOverride) = (item, id, type, stat, overrideColor, expOverride);
        Refresh();
    }

    public void Prepare(InventoryItemBase item, StatType type, ItemSystem.Stat stat, Colour? overrideColor) => Prepare(item, null, type, stat, overrideColor, null);

    public void Prepare(InventoryItemBase item, StatType type, uint? expOverride = null) => Prepare(item, null, type, null, null, expOverride);

    public void Prepare(uint id, StatType type, uint? expOverride) => Prepare(null, id, type, null, null, expOverride);

    /// <summary>Shows a given value instead of a thing's stat.</summary>
    public void PrepareRaw(string nameTextId, string formatTextId, string iconName, float displayValue, string? tooltipTextId)
    {
        (m_stat, m_item, m_id, FinalValue) = (null, null, null, displayValue);
        ShowValue(() => Format(formatTextId, displayValue));
        ShowSign(iconName, nameTextId);
        if (Get<ToolTip>() is { } tip)
            tip.TextID = string.IsNullOrEmpty(tooltipTextId) ? null : tooltipTextId;
    }

    public void Tint(Colour colour)
    {
        // Remembered as well as applied, since Refresh sets the colour again. A capped value still
        // turns green there.
        m_overrideColor = colour;
        if (m_value != null)
            m_value.Colour = colour;
    }

    protected override void OnEnable()
    {
        this.Listen(CrewTalents.OnTalentsChanged, Refresh);
        // Before the first Prepare, and after PrepareRaw, there is neither item nor id and so
        // nothing to compute.
        if (m_item != null || m_id != null)
            Refresh();
    }

    private static string Format(string id, float value) => TextLocalizer.Fill(Localization.Instance.Get(id), [value]);

    /// <summary>
    /// Takes a function, not a finished string, so whatever it captures must still be right when it
    /// is called.
    /// </summary>
    private void ShowValue(Func<string> text) => m_value?.SetText(() => FormatString(text()));

    private void ShowSign(string sprite, string name)
    {
        if (m_icon != null)
            m_icon.Sprite = SceneAssets.Get<Sprite>(AssetPaths.Stats + sprite);
        m_name?.SetTextAndArguments(name);
    }

    private static float Final(InventoryItemBase item, Attribute attribute, float otherwise) => ItemSystem.ComputeStatEx(attribute, item, itemTypeId: null, expOverride: null)?.FinalValue ?? otherwise;

    public void Refresh()
    {
        var entry = s_entries[m_type];
        var own = m_item as InventoryItem;
        // The first source with an answer wins: the given stat, then the item's charge back cap if
        // it is above 0, then the calculation. Having none is an error, not an empty label.
        var stat = m_stat
            ?? (m_type == StatType.CHARGEBACK_CAP && own is { ItemData.ChargeBackCap: > 0 } ? ItemSystem.ChargeBackCapStat(own) : (ItemSystem.Stat?)null)
            ?? ItemSystem.ComputeStatEx(entry.Attr, m_item, m_id, m_expOverride)
            ?? throw new InvalidOperationException($"{m_item?.BaseData.IDText ?? m_id?.ToString()} has no {m_type}");
        var ship = (m_item as InventoryShip)?.ShipData ?? (m_id is { } id ? BaseItemRow.GetRow<ShipRow>(id) : null);
        // 0 stands for no limit, which holds for things other than ships and for stats without a
        // maximum.
        var cap = ship == null ? 0 : m_type switch
        {
            StatType.SPEED => ship.MaxSpeed,
            StatType.DEFENCE => ship.MaxDefence,
            StatType.AGILITY => ship.MaxAgility,
            StatType.TURRET_ANGULAR_VELOCITY => ship.MaxTurretAngularVelocity,
            _ => 0,
        };
        // Reaching the maximum exactly also counts as capped. A speed of 12 with a maximum of 10
        // is shown as 10, in green.
        var isCapped = cap > 0 && cap <= stat.FinalValue;
        FinalValue = isCapped ? cap : stat.FinalValue;
        // Whole values are cut off, not rounded: 99.9 becomes 99. DPS is absent here because
        // DamagePerSecond does its own rounding, and it starts from the uncut value.
        var isWhole = m_type == StatType.HIT_POINTS && ship != null || m_type is StatType.PRIMARY or StatType.CHARGEBACK_CAP && own is { ItemData.TruncateToInteger: true };
        var (shown, itemBonus) = isWhole ? (MathF.Truncate(FinalValue), MathF.Truncate(stat.ItemBonusAdditive)) : (FinalValue, stat.ItemBonusAdditive);
        if (m_type is StatType.PRIMARY or StatType.DPS && own != null)
        {
            var row = own.ItemData;
            // PRIMARY takes icon, name and format from the item's row, as they depend on what the
            // item does. DPS borrows only the format.
            entry = m_type == StatType.PRIMARY
                ? entry with { Sprite = row.ValueIcon?.Replace(AssetPaths.Stats, "") ?? "", Name = row.ValueName ?? "", Format = row.ValueName + "_FORMAT" }
                : entry with { Format = row.ValueName + "_FORMAT" };
            // The clip size takes precedence over the projectile count, and an item without a
            // skill counts as one shot. With 3 shots the text starts with "3x".
            var shots = own.Skill is { } skill ? (int)(skill.ClipSize != null ? Final(own, Attribute.CLIP_SIZE, 1) : skill.ProjectileCount != null ? Final(own, Attribute.PROJECTILE_COUNT, 1) : 1) : 1;
            // For DPS this also overwrites FinalValue, so that readers of the property get the
            // same number as the label. The local variable keeps the lambda independent of later
            // changes.
            var value = m_type == StatType.PRIMARY ? shown : FinalValue = DamagePerSecond(own, shown);
            ShowValue(() => (shots > 1 ? shots + "x" : "") + Format(entry.Format, value));
        }
        else
        {
            // These two are stored as fractions: 0.15 is shown as 15, while FinalValue stays 0.15.
            ShowValue(() => Format(entry.Format, FinalValue * (m_type is StatType.REFLECTION or StatType.CHARGEBACK_STORE ? 100 : 1)));
        }
        if (m_value != null)
            m_value.Colour = isCapped ? ZorthColors.green : m_overrideColor ?? m_color;
        ShowSign(entry.Sprite, entry.Name);
        // The tooltip breaks down the stat as computed; for DPS, shown is still the figure from
        // before DamagePerSecond.
        if (Get<ToolTip>() is { } tip)
            Explain(tip, entry.Tip, stat, itemBonus, shown, cap);
    }

    private static float DamagePerSecond(InventoryItem item, float damage)
    {
        // DPS can be asked only of items with a skill; others end in this exception.
        var skill = item.Skill ?? throw new InvalidOperationException($"{item.BaseData.IDText} has no skill");
        // A lasting effect does its damage repeatedly only if it has an interval; a mine, for instance, hits once.
        var ticks = skill.TickIntervalEffect is { } tick && EffectRow.Get(tick).TriggerInterval is > 0 and var interval ? Final(item, Attribute.DURATION, 1) / interval : 1;
        var cycle = Final(item, Attribute.COOLDOWN, 1);
        // Shots after the first lengthen the cycle: a cooldown of 5 and a clip of 3 with 0.5
        // between shots give 5 + 2 * 0.5 = 6.
        if (ItemSystem.ComputeStatEx(Attribute.CLIP_SIZE, item, itemTypeId: null, expOverride: null) is { } clip)
            cycle += (clip.FinalValue - 1) * Final(item, Attribute.SHOT_COOLDOWN, 0);
        var result = damage * ticks / cycle;
        // Halves go away from zero, so 2.5 becomes 3; the default rounding would give 2.
        return item.ItemData.TruncateToInteger ? MathF.Round(result, MidpointRounding.AwayFromZero) : result;
    }

    private void Explain(ToolTip tip, string text, ItemSystem.Stat stat, float itemBonus, float shown, float cap)
    {
        tip.TextID = text;
        if (m_type == StatType.CHARGEBACK_CAP)
        {
            tip.ClearArguments();
            return;
        }
        var isShare = m_type is StatType.REFLECTION or StatType.CHARGEBACK_STORE;
        var plain = isShare ? 100 : 1;
        // The localized text refers to these by position, so their order must not change.
        // Multiplicative bonuses are always turned into percentages, the other figures only for
        // stats that are fractions themselves: a base of 0.1 becomes 10 for REFLECTION but stays
        // 0.1 for COOLDOWN.
        tip.SetArguments(stat.BaseValue * plain, stat.CrewBonusAdditive * plain, stat.CrewBonusMultiplicative * 100, itemBonus * plain, stat.ItemBonusMultiplicative * 100, shown * plain, cap * plain);
    }

    /// <summary>Adds markup to a value, so that signs and units are smaller than the digits.</summary>
    public static string FormatString(string text)
    {
        // Spaces go first, so that a percent sign set off by one directly follows the digits.
        text = text.Replace(" ", "");
        if (text.EndsWith('%'))
            text = text[..^1] + "<size=75%><color=white>%</color></size>";
        // The inserted markup contains no plus, minus or x, so a later replacement cannot damage
        // an earlier one. Every x in the text is affected, even one inside a word.
        return text.Replace("+", "<size=75%>+</size>").Replace("-", "<size=75%>-</size>").Replace("x", "<size=75%><color=white>x</color></size>");
    }
}
