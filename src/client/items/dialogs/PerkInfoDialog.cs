using System.Globalization;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>What a perk adds, and to which items it fits.</summary>
public sealed class PerkInfoDialog : Dialog
{
    private const int MostItemsShown = 8;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private Image m_head = null!;
    [Bound] private PerkIcon m_icon = null!;
    [Bound] private List<Label> m_values = [];
    [Bound] private List<TextLocalizer> m_valueTexts = [];
    [Bound] private TextLocalizer m_skillGroup = null!;
    [Bound] private Image m_skillGroupIcon = null!;
    [Bound] private SceneObject m_items = null!;
    [Bound] private Label m_gearScore = null!;
    [Bound] private SceneObject m_uniqueNotice = null!;

    public PerkIcon? SourceItem { get; set; }

    public static PerkInfoDialog Create(PerkIcon icon)
    {
        var dialog = GetInstance<PerkInfoDialog>(DialogAssets.Require(nameof(PerkInfoDialog)));
        dialog.SourceItem = icon;
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        Prepare();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (item == SourceItem?.Item)
            Prepare();
    }

    private void Prepare()
    {
        if (SourceItem is not { } source)
            return;
        var (row, perk) = (source.PerkData, ItemPerksRow.Get(source.TypeID));
        m_name.SetTextAndArguments(perk.ItemName);
        m_rarity.SetTextAndArguments(ItemInfoDialog.GetRarityName(row.Rarity));
        m_rarity.Text.Colour = ItemInfoDialog.GetRarityColor(row.Rarity);
        m_head.Colour = ItemInfoDialog.GetRarityColor(row.Rarity) with { A = 0.55f };
        m_icon.Prepare(row);
        m_icon.DisableDragging();
        m_icon.SetClickAction(null);
        m_uniqueNotice.Active = row.ExclusionGroups.Count > 0;
        for (var i = 0; i < m_values.Count; i++)
        {
            var isUsed = i < perk.Perks.Count;
            m_values[i].Object.Active = m_valueTexts[i].Object.Active = isUsed;
            if (!isUsed)
                continue;
            var bonus = CrewPerksRow.Get(perk.Perks[i]);
            m_values[i].Text = bonus.GetDisplayValue().ToString(Localization.Instance.Get(bonus.GetDisplayFormat() ?? ""), CultureInfo.InvariantCulture);
            m_valueTexts[i].SetTextAndArguments(bonus.Description);
            m_skillGroup.SetTextAndArguments(bonus.SkillGroupName);
        }
        m_gearScore.Text = GearScore(perk);
        ShowItems(row, perk);
    }

    private static string GearScore(ItemPerksRow perk)
    {
        var plain = perk.PowerLevel is { } level ? ((int)MathF.Floor(level)).ToString(CultureInfo.InvariantCulture) : "";
        var share = perk.PowerLevelFactor is { } factor ? factor.ToString("+0.#%;-0.#%", CultureInfo.InvariantCulture) : "";
        return plain + share is { Length: > 0 } text ? text : "-";
    }

    /// <summary>The items by their pictures; for many the sign of their group will do.</summary>
    private void ShowItems(PerkItemRow row, ItemPerksRow perk)
    {
        m_items.DestroyChildren();
        var fitting = ItemSystem.GetCompatibleItems(row);
        var isMany = fitting.Count > MostItemsShown;
        m_items.Active = !isMany;
        m_skillGroupIcon.Object.Active = isMany;
        if (isMany)
        {
            UIUtils.SetSprite(m_skillGroupIcon, perk.SkillGroupIcon);
            return;
        }
        foreach (var item in fitting)
        {
            var icon = ItemIcon.Create(item);
            icon.DisableDragging();
            icon.SetClickAction(null);
            icon.Object.SetParent(m_items);
        }
    }
}
