/*
 * Previews the yield of scrapping a thing and then carries it out. Create fills the dialog at once
 * through Prepare, and the caller shows it. ScrapClicked asks Warning whether something of value
 * would be lost, and either goes straight to DoScrap or puts a confirmation in between. DoScrap
 * relies on the dialog stack: this dialog must be on top with the thing's information dialog
 * directly below.
 */
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows what a thing yields when it is scrapped. For valuable things the player has to confirm again.</summary>
public sealed class ScrapItemDialog : Dialog
{
    /// <summary>
    /// Fires at the end of Prepare, hence inside Create and before the caller has called Show.
    /// </summary>
    public static readonly ZorthEvent OnOpen = new();

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private SceneObject m_results = null!;
    /// <summary>
    /// Template for one line of the yield. Its copies are activated one by one, so the template
    /// itself may be inactive.
    /// </summary>
    [Bound] private BoxContent m_result = null!;
    private InventoryItemBase m_item = null!;

    public static ScrapItemDialog Create(InventoryItemBase item)
    {
        var dialog = GetInstance<ScrapItemDialog>(DialogAssets.Require(nameof(ScrapItemDialog)));
        dialog.Prepare(item);
        return dialog;
    }

    private void Prepare(InventoryItemBase item)
    {
        m_item = item;
        if (item is InventoryPiece piece)
            PieceIcon.ShowName(m_name, piece.PieceData);
        else
            m_name.SetTextAndArguments(item.BaseData.Name);
        m_rarity.SetTextAndArguments(ItemInfoDialog.GetRarityName(item.BaseData.Rarity));
        m_rarity.Text.Colour = ZorthColors.ForText(ZorthColors.Rarity(item.BaseData.Rarity));
        m_iconRoot.DestroyChildren();
        // A kind without an icon leaves the place empty; the rest of the dialog is still filled.
        if (BaseItemIcon.Create(item) is { } icon)
        {
            icon.DisableDragging();
            icon.SetClickAction(null);
            icon.FillInto(m_iconRoot);
        }
        m_results.DestroyChildren();
        // A thing without scrap data or descriptions gives an empty list instead of an error.
        foreach (var content in BoxUIDescriptionRow.GetDescriptions(item.Scrap?.ContentDescription) ?? [])
        {
            var line = m_result.Object.Copy(m_results);
            line.Active = true;
            line.Require<BoxContent>().Prepare(content, true);
        }
        OnOpen.Invoke();
    }

    /// <summary>The id of the text that warns of a loss; null if the player loses nothing of value.</summary>
    private string? Warning()
    {
        // Null for pieces, perks and other things that aren't items; those get a warning only when
        // fitted to a ship.
        var item = m_item as InventoryItem;
        // The first match wins, so the order is a ranking: an item of rarity 5 with perks gets the
        // legendary text, not the one about perks. An unfitted item of lower rarity at level 1
        // without perks gets none.
        return m_item.IsFittedToShip ? "MI_SCRAP_FITTED_ITEM"
            : item == null ? null
            : item.ItemData.Rarity == 5 ? "MI_SCRAP_LEGENDARY_ITEM"
            : item.Perks.Count > 0 ? "MI_SCRAP_ITEM_WITH_PERKS"
            : item.VisualLevel > 1 ? "MI_SCRAP_LEVELED_ITEM"
            : null;
    }

    public void ScrapClicked()
    {
        if (Warning() is not { } warning)
        {
            DoScrap();
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_SCRAP_ITEM");
        dialog.HasMarkup = true;
        dialog.SetText(warning, ItemInfoDialog.GetRarityColorString(m_item.BaseData.Rarity), new LocalizedText(m_item.BaseData.Name));
        dialog.SetButtonText("MB_SCRAP");
        dialog.SetDelay(3);
        dialog.SetOk(() =>
        {
            // The confirmation has to go first, because DoScrap expects this dialog and the
            // information dialog to be the top two.
            dialog.Pop();
            DoScrap();
        });
        dialog.Show();
    }

    private void DoScrap()
    {
        // Closes this dialog and the thing's information dialog below it.
        Pop();
        DialogManager.Instance?.PopDialog();
        ScrapResultDialog.Create(m_item).Show();
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.BoxOpenEvent);
        // Comes last, so that the result dialog is built while the thing has not yet been
        // salvaged.
        InventoryController.Instance?.Salvage(m_item);
    }
}
