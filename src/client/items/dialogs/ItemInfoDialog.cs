using Zorth.Data;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;
using Attribute = Zorth.Data.PerksAttribute.Attribute;

namespace Zorth.Meta;

/// <summary>All about one item; what the player owns can be made better here.</summary>
public sealed class ItemInfoDialog : Dialog
{
    public enum Mode
    {
        Buy,
        Sell,
        View,
        Salvage,
        Calendar,
        Gacha,
        GachaView,
        EventKeyProgressBuy,
        Transmute,
    }

    public static readonly ZorthEvent OnOpen = new();
    public static readonly ZorthEvent OnClose = new();

    private static readonly Stat.StatType[] sm_stats = [.. Enum.GetValues<Stat.StatType>().Where(type => type != Stat.StatType.PRIMARY)];

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private Image m_head = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private TextLocalizer m_level = null!;
    [Bound] private Pips m_levels = null!;
    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private Stat m_mainStat = null!;
    [Bound] private Stat m_nextLevelStat = null!;
    [Bound] private Gauge m_valueBar = null!;
    [Bound] private List<Stat> m_stats = [];
    [Bound] private Label m_gearScore = null!;
    [Bound] private SceneObject m_sellGroup = null!;
    [Bound] private SceneObject m_levelUpButton = null!;
    [Bound] private SceneObject m_evolveButton = null!;
    [Bound] private List<PriceLabel> m_prices = [];
    private Mode m_mode;
    private InventoryItem m_item = null!;
    private InventoryItem? m_nextLevelItem;

    public BaseItemIcon SourceItem { get; set; } = null!;

    public InventoryItem Item => m_item;

    public static ItemInfoDialog Create(ItemIcon icon, Mode mode)
    {
        var dialog = GetInstance<ItemInfoDialog>(DialogAssets.Require(nameof(ItemInfoDialog)));
        (dialog.SourceItem, dialog.m_mode) = (icon, mode);
        dialog.m_item = icon.Item as InventoryItem ?? new InventoryItem(icon.TypeID, 0);
        return dialog;
    }

    /// <summary>Shows an icon's item, unless a dialog tells of it already.</summary>
    public static void Open(ItemIcon icon, Mode mode)
    {
        if (DialogManager.Instance?.FindDialog(dialog => dialog is ItemInfoDialog open && open.SourceItem.Item == icon.Item) == null)
            Create(icon, mode).Show();
    }

    public static string GetRarityName(int rarity) => rarity switch
    {
        1 => "RARITY_COMMON",
        2 => "RARITY_UNCOMMON",
        3 => "RARITY_RARE",
        4 => "RARITY_EPIC",
        5 => "RARITY_LEGENDARY",
        _ => "RARITY_UNKNOWN",
    };

    public static Colour GetRarityColor(int rarity) => rarity switch
    {
        2 => ZorthColors.rarityUncommon,
        3 => ZorthColors.rarityRare,
        4 => ZorthColors.rarityEpic,
        5 => ZorthColors.rarityLegendary,
        _ => ZorthColors.rarityCommon,
    };

    public static string GetRarityColorString(int rarity) => rarity switch
    {
        1 => "#ffffff",
        2 => "#00fc00",
        3 => "#3eebff",
        4 => "#ff50f5",
        5 => "#ffcc00",
        _ => "ffffff",
    };

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        Prepare();
        OnOpen.Invoke();
    }

    public override void Popped()
    {
        base.Popped();
        OnClose.Invoke();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (item == m_item)
            Prepare();
    }

    private void Prepare()
    {
        var row = m_item.ItemData;
        m_name.SetTextAndArguments(row.Name);
        m_rarity.SetTextAndArguments(GetRarityName(row.Rarity));
        m_rarity.Text.Colour = GetRarityColor(row.Rarity);
        m_head.Colour = GetRarityColor(row.Rarity) with { A = 0.55f };
        m_description.SetTextAndArguments(row.Description);
        m_level.SetArguments(m_item.VisualLevel);
        (m_levels.Count, m_levels.Filled, m_levels.Gained) = (m_item.MaxLevel, m_item.Level, 0);
        m_iconRoot.DestroyChildren();
        var icon = SourceItem.Item is InventoryItem ? ItemIcon.Create(m_item) : ItemIcon.Create(row);
        icon.DisableDragging();
        icon.SetClickAction(null);
        icon.FillInto(m_iconRoot);

        m_nextLevelItem = null;
        m_sellGroup.Active = m_mode == Mode.Sell;
        m_levelUpButton.Active = m_evolveButton.Active = false;
        foreach (var price in m_prices)
            price.Object.Active = false;
        if (m_mode == Mode.Sell && !string.IsNullOrEmpty(row.LevelCostID))
        {
            if (LevelCostRow.GetLevelCost(row.LevelCostID, m_item.Level) is { } cost)
                PrepareLevelUp(cost);
            else if (m_item.Evolution is { } evolution)
                PrepareEvolution(evolution);
        }
        PrepareStats();
    }

    private void ShowPrices(List<Price> prices)
    {
        for (var i = 0; i < Math.Min(prices.Count, m_prices.Count); i++)
        {
            m_prices[i].Object.Active = true;
            m_prices[i].Prepare(prices[i], overrideColor: true);
        }
    }

    private InventoryItem Preview(uint type, int xp)
    {
        var item = new InventoryItem(type, xp) { Context = m_item.Context, Index = m_item.Index };
        item.Perks.AddRange(m_item.Perks);
        return item;
    }

    private void PrepareLevelUp(LevelCostRow cost)
    {
        m_levelUpButton.Active = m_item.ItemData.ObsoleteItem != true;
        ShowPrices(cost.Prices);
        m_levels.Gained = 1;
        m_nextLevelItem = Preview(m_item.TypeID, m_item.XPForLevel(m_item.Level + 1));
    }

    private void PrepareEvolution(EvolutionRow evolution)
    {
        m_evolveButton.Active = m_item.ItemData.ObsoleteItem != true;
        ShowPrices(evolution.Prices);
        UIUtils.SetInteractable(m_evolveButton.GetOrAdd<ControlGroup>(), InventoryController.Instance?.HasMaterials(m_item) == true);
        if (BaseItemRow.GetRow<ItemRow>(evolution.TargetID) is { } target)
            m_nextLevelItem = Preview(target.ID, m_item.XPForLevel((int)evolution.TargetLevel));
    }

    private void PrepareStats()
    {
        m_mainStat.Object.Active = AddStat(m_mainStat, m_item, Stat.StatType.PRIMARY);
        m_nextLevelStat.Object.Active = m_nextLevelItem != null && AddStat(m_nextLevelStat, m_nextLevelItem, Stat.StatType.PRIMARY);
        m_gearScore.Text = ((int)MathF.Floor(m_item.GearScoreWithPerks)).ToString();
        var row = m_item.ItemData;
        var most = BaseItemRow.GetRow<ItemRow>(row.ValueGroupMaxItem) is { } best ? InventoryItem.CalculateValue(best.ID, int.MaxValue) : row.ValueMax;
        m_valueBar.Value = most == 0 ? 0 : Math.Clamp(m_item.Value / most, 0, 1);

        var next = 0;
        if (row.Type == ItemType.Type.SKILL || row.Reflection > 0 || row.ChargeBackStore > 0)
        {
            foreach (var type in sm_stats)
            {
                if (next == m_stats.Count)
                    break;
                if (AddStat(m_stats[next], m_item, type))
                    m_stats[next++].Object.Active = true;
            }
        }
        for (; next < m_stats.Count; next++)
            m_stats[next].Object.Active = false;
    }

    private static bool AddStat(Stat stat, InventoryItem item, Stat.StatType type)
    {
        var row = item.ItemData;
        if (type == Stat.StatType.CHARGEBACK_CAP && !(row.ChargeBackCap > 0) || type == Stat.StatType.CHARGEBACK_STORE && !(row.ChargeBackStore > 0)
            || row.Type == ItemType.Type.STAT && type is not (Stat.StatType.PRIMARY or Stat.StatType.REFLECTION or Stat.StatType.CHARGEBACK_STORE or Stat.StatType.CHARGEBACK_CAP))
            return false;
        // Ships have some of these; an item has none.
        if (Stat.GetAttribute(type) is Attribute.SPEED or Attribute.HIT_POINTS or Attribute.DEFENCE or Attribute.AGILITY or Attribute.TURRET_ANGULAR_VELOCITY)
            return false;
        var value = type == Stat.StatType.CHARGEBACK_CAP ? ItemSystem.ChargeBackCapStat(item) : ItemSystem.ComputeStatEx(Stat.GetAttribute(type), item, null, null);
        if (value is not { } found || type switch
        {
            Stat.StatType.COOLDOWN or Stat.StatType.MAX_RANGE or Stat.StatType.PROC_RATE => found.FinalValue == 0,
            Stat.StatType.PROJECTILE_COUNT or Stat.StatType.CLIP_SIZE => found.FinalValue <= 1,
            Stat.StatType.REFLECTION => !(row.Reflection > 0),
            Stat.StatType.DPS => item.Skill?.Group.Contains("WEAPON") != true,
            _ => false,
        })
            return false;
        stat.Prepare(item, type, found, null);
        return true;
    }

    public void LevelUpClicked() => InventoryController.Instance?.LevelUp(m_item);

    public void EvolveClicked() => InventoryController.Instance?.Evolve(m_item);
}
