/*
 * Fills one line of a box's contents from its description row. Prepare sets the texts and then
 * reads the row's Icon as a resource, as an item or as a plain sprite, in that order. The branch
 * that matches also sets m_info, the action that InfoClicked runs; if it stays null, the button
 * and the info bubble are off. With gacha set, ShowOdds also draws the chances and sets
 * HeightOfOdds, which the box's dialog reads afterwards to share out the height of a column.
 */
using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>One line in the list of a box's possible contents, with its chances.</summary>
public sealed class BoxContent : Behaviour
{
    private const string AnyItem = "ITEM", UnknownItem = "UNKNOWN_ITEM";

    [Bound] private Image m_icon = null!;
    [Bound] private SceneObject m_iconContainer = null!;
    [Bound] private TextLocalizer? m_preDescription;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private TextLocalizer? m_rarity;
    [Bound] private Label? m_probabilities;
    [Bound] private Label? m_figures;
    [Bound] private SceneObject? m_bar;
    [Bound] private SceneObject? m_barPart;
    [Bound] private Graphic? m_glow;
    [Bound] private Label m_count = null!;
    [Bound] private SceneObject m_infoBubble = null!;
    private Action? m_info;

    /// <summary>The height that the list of chances needs; 0 if there are none.</summary>
    public float HeightOfOdds { get; private set; }

    /// <summary>
    /// The index is one less than the rarity, so code that walks this array adds 1 to get the
    /// rarity. A missing chance stays null.
    /// </summary>
    private static float?[] Odds(BoxUIDescriptionRow row) => [row.Probability_R1, row.Probability_R2, row.Probability_R3, row.Probability_R4, row.Probability_R5];

    /// <summary>Whether this content is random.</summary>
    public static bool HasOdds(BoxUIDescriptionRow row) => Odds(row).Any(chance => chance > 0);

    /// <param name="gacha">Whether to show the chances and the reward's own name.</param>
    public void Prepare(BoxUIDescriptionRow row, bool gacha)
    {
        m_preDescription?.Object.Active = !string.IsNullOrEmpty(row.PreDescription);
        m_preDescription?.SetTextAndArguments(row.PreDescription);
        m_description.SetTextAndArguments(!string.IsNullOrEmpty(row.GachaDescription) ? row.GachaDescription : row.Description);
        m_rarity?.Object.Active = row.Rarity != null && !gacha;
        if (row.Rarity is { } rarity)
        {
            m_rarity?.SetTextAndArguments(ItemInfoDialog.GetRarityName(rarity));
            m_rarity?.Text.Colour = ZorthColors.ForText(ZorthColors.Rarity(rarity));
        }
        if (gacha)
            ShowOdds(row);
        m_iconContainer.DestroyChildren();
        m_count.Object.Active = !string.IsNullOrEmpty(row.Count) && row.Count != "1";
        m_count.Text = "×" + row.Count;
        // The colour takes the rarity, but the alpha stays as the glow already had it. The right
        // side isn't evaluated if there is no glow, so reading its alpha here can't fail.
        m_glow?.Colour = ZorthColors.Rarity(row.Rarity ?? 1) with { A = m_glow.Colour.A };
        m_icon.Enabled = true;
        // Clears the action of an earlier row, since not every branch below sets one.
        m_info = null;
        // TryParse also accepts numbers as text, so a parsed type counts only if the table of
        // resources has a row for it. Otherwise the icon's name is tried as an item.
        if (Enum.TryParse<ResourceType.Type>(row.Icon, out var type) && StaticData.Resources.FirstOrDefault(resource => resource.ResourceID == type) is { } found)
        {
            m_icon.Sprite = ZorthResources.GetLargeIcon(type) ?? ZorthResources.GetIcon(type);
            m_glow?.Colour = ZorthColors.Rarity(found.Rarity ?? 1) with { A = m_glow.Colour.A };
            m_info = () => Doors.Open("resource", type);
            if (gacha)
                m_description.SetTextAndArguments(found.ResourceName);
        }
        else if (row.Icon != null && BaseItemRow.GetRow<BaseItemRow>(row.Icon) is { } item)
        {
            ShowItem(item, gacha);
        }
        else
        {
            m_icon.Enabled = !string.IsNullOrEmpty(row.Icon) && UIUtils.SetSprite(m_icon, row.Icon);
            // The sprite is read when the line is clicked, not when the action is made.
            if (row.Grant == AnyItem)
                m_info = () => UnknownItemInfoDialog.Create(row.Description, MostLikely(row), m_icon.Sprite).Show();
        }
        Get<Button>()?.Enabled = m_infoBubble.Active = m_info != null;
    }

    /// <summary>
    /// Gives the rarity with the highest chance. Chances of null, 0.7 and 0.3 have their maximum at
    /// index 1, which gives rarity 2. In a tie the lowest rarity wins, and without any chances the
    /// result is 1.
    /// </summary>
    private static int MostLikely(BoxUIDescriptionRow row) => Odds(row).Index().MaxBy(odds => odds.Item ?? 0).Index + 1;

    /// <summary>Shows information about the thing or the resource.</summary>
    public void InfoClicked() => m_info?.Invoke();

    private void ShowItem(BaseItemRow item, bool gacha)
    {
        m_icon.Enabled = false;
        if (BaseItemIcon.Create(item.ID) is { } icon)
        {
            icon.DisableDragging();
            icon.SetClickAction(null);
            if (item is ItemRow or ItemBoxRow)
            {
                icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
                if (item is ItemRow { Description: UnknownItem } unknown)
                    icon.SetClickAction(() => UnknownItemInfoDialog.Create(unknown.Name, unknown.Rarity, ItemIcon.LoadIcon(unknown)).Show());
                // Uses the icon's own click, so that a click on the line does the same as one on
                // the icon, including the replacement set above for an unknown item.
                m_info = icon.Click;
            }
            icon.FillInto(m_iconContainer);
        }
        if (gacha)
            m_description.SetTextAndArguments(item is ItemPieceRow ? "MT_ITEM_PIECE_EXACT" : item.Name);
    }

    /// <summary>Shows a bar divided by the chances, and below it each rarity with its chance. If one is certain, only that one is shown.</summary>
    private void ShowOdds(BoxUIDescriptionRow row)
    {
        m_bar?.DestroyChildren();
        var shown = new List<(int Rarity, float Chance)>();
        var from = 0f;
        // Each part of the bar begins where the last one ended. Chances of 0.6, 0.3 and 0.1 give
        // parts from 0 to 0.6, 0.6 to 0.9 and 0.9 to 1.
        foreach (var (i, chance) in Odds(row).Index())
        {
            if (chance is not > 0)
                continue;
            // A certain rarity discards the lower ones collected so far, along with their parts of
            // the bar, and starts again from 0.
            var isSure = chance >= 1;
            if (isSure)
            {
                (shown, from) = ([], 0);
                m_bar?.DestroyChildren();
            }
            shown.Add((i + 1, chance.Value));
            // Chances that add up to slightly more than 1 would otherwise push the last part
            // beyond the bar's end.
            var to = Math.Min(1, from + chance.Value);
            if (m_bar != null && m_barPart?.Copy(m_bar) is { } part)
            {
                part.Active = true;
                part.Require<Image>().Colour = ZorthColors.Rarity(i + 1);
                (part.Rect.AnchorMin, part.Rect.AnchorMax) = (new Vector2(from, 0), new Vector2(to, 1));
                (part.Rect.OffsetMin, part.Rect.OffsetMax) = (new Vector2(from > 0 ? 3 : 0, 0), new Vector2(to < 1 ? -3 : 0, 0));
            }
            from = to;
        }
        // The first rarity takes 270 and each further one 46, so three rarities need 270 + 46 * 2
        // = 362.
        HeightOfOdds = from > 0 ? 270 + 46 * (shown.Count - 1) : 0;
        m_probabilities?.SetText(() => string.Join('\n', shown.Select(odds =>
            $"<color={ZorthColors.ForText(ZorthColors.Rarity(odds.Rarity)).ToHex()}>{Localization.Instance.Get(ItemInfoDialog.GetRarityName(odds.Rarity))}</color>")));
        // The percent sign in the format multiplies by 100 and at most two decimals are kept, so
        // 0.125 is shown as 12.5 percent.
        m_figures?.SetText(() => string.Join('\n', shown.Select(odds => odds.Chance >= 1 ? Localization.Instance.Get("MI_GUARANTEED") : odds.Chance.ToString("0.##%", StringUtils.Culture))));
    }
}
