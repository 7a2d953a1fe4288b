/*
 * Fills one line of a box's contents from a description row: text, rarity or chances, count and
 * picture. Prepare tries the row's icon name as a resource, then as an item, and last as a plain
 * sprite. With gacha set, chances replace the rarity, and a resource or item that was found
 * replaces the description with its own text.
 */
using System.Globalization;
using System.Text;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>One line of what a box holds, with its chances.</summary>
public sealed class BoxContent : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private SceneObject m_iconContainer = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private Label m_probabilities = null!;
    [Bound] private Label m_count = null!;

    /// <param name="gacha">Tells chances and the reward's own name.</param>
    public void Prepare(BoxUIDescriptionRow row, bool gacha)
    {
        // This comes first because the resource and item branches below may overwrite it.
        m_description.SetTextAndArguments(!string.IsNullOrEmpty(row.GachaDescription) ? row.GachaDescription : row.Description);
        m_rarity.Object.Active = row.Rarity != null && !gacha;
        if (row.Rarity is { } rarity)
        {
            m_rarity.SetTextAndArguments(ItemInfoDialog.GetRarityName(rarity));
            m_rarity.Text.Colour = ItemInfoDialog.GetRarityColor(rarity);
        }
        m_probabilities.Object.Active = gacha;
        m_probabilities.Text = gacha ? Chances(row) : "";
        // Removes the item icon that an earlier call may have put here.
        m_iconContainer.DestroyChildren();
        // No count and "1" are both hidden; "3" is shown as it stands.
        m_count.Object.Active = !string.IsNullOrEmpty(row.Count) && row.Count != "1";
        m_count.Text = row.Count ?? "";
        m_icon.Enabled = true;
        // TryParse also accepts plain numbers that no enum member has, so a matching resource row
        // is required too.
        if (Enum.TryParse<ResourceType.Type>(row.Icon, out var type) && StaticData.Resources.FirstOrDefault(resource => resource.ResourceID == type) is { } found)
        {
            m_icon.Sprite = ZorthResources.GetLargeIcon(type) ?? ZorthResources.GetIcon(type);
            if (gacha)
                m_description.SetTextAndArguments(found.ResourceName);
        }
        else if (row.Icon != null && BaseItemRow.GetRow<BaseItemRow>(row.Icon) is { } item)
        {
            ShowItem(item, gacha);
        }
        else
        {
            // An empty name hides the image without a lookup; otherwise the image shows only if
            // SetSprite succeeds.
            m_icon.Enabled = !string.IsNullOrEmpty(row.Icon) && UIUtils.SetSprite(m_icon, row.Icon);
        }
    }

    private void ShowItem(BaseItemRow item, bool gacha)
    {
        // The item brings an icon object of its own, so the flat image is switched off.
        m_icon.Enabled = false;
        if (BaseItemIcon.Create(item.ID) is { } icon)
        {
            icon.DisableDragging();
            icon.SetClickAction(null);
            if (item is ItemRow or ItemBoxRow)
                icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.FillInto(m_iconContainer);
        }
        if (gacha)
            m_description.SetTextAndArguments(item is ItemPieceRow ? "MT_ITEM_PIECE_EXACT" : item.Name);
    }

    private static string Chances(BoxUIDescriptionRow row)
    {
        var text = new StringBuilder();
        // The order matters: the index plus one is the rarity.
        float?[] chances = [row.Probability_R1, row.Probability_R2, row.Probability_R3, row.Probability_R4, row.Probability_R5];
        foreach (var (i, chance) in chances.Index())
        {
            // Skips null as well as zero.
            if (chance is not > 0)
                continue;
            var (name, colour) = (Localization.Instance.Get(ItemInfoDialog.GetRarityName(i + 1)), ItemInfoDialog.GetRarityColorString(i + 1));
            var head = $"<b><color={colour}>{name}</color></b> <color=white>";
            // A chance of 1 or more discards the lines gathered so far and shows the guarantee
            // text. Smaller ones become percentages: 0.125 gives "12.5%".
            if (chance >= 1)
                text.Clear().Append(head + "\n" + Localization.Instance.Get("MI_GUARANTEED") + "</color>");
            else
                text.Append(head + string.Format(CultureInfo.InvariantCulture, "{0:0.##}%", chance * 100) + "</color>\n");
        }
        return text.ToString().TrimEnd('\n');
    }
}
