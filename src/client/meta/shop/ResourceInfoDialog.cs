using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Explains what a resource is good for and where the player gets it.</summary>
public sealed class ResourceInfoDialog : Dialog
{
    [Bound] private ResourceIcon m_resourceIcon = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private SceneObject m_raritySeparator = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_type = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private TextLocalizer m_fluff = null!;
    [Bound] private SceneObject m_whereToFind = null!;

    /// <summary>The signs for where the player gets it: one for each <see cref="ResourcesRow.Availability"/>, in the same order.</summary>
    [Bound] private List<SceneObject> m_places = [];

    [Bound] private SceneObject m_buyGroup = null!;
    [Bound] private PriceLabel m_buyPriceLabel = null!;
    [Bound] private TextLocalizer m_buyText = null!;
    [Bound] private Label m_countText = null!;
    private Deal? m_deal;

    /// <summary>For a pack of a resource, with a button that buys it.</summary>
    public static ResourceInfoDialog Create(BoxIcon pack, Deal deal)
    {
        var box = pack.BoxData;
        var content = BoxUIDescriptionRow.GetDescriptions(box.ContentDescription)?.FirstOrDefault();
        if (content == null)
            Log.Error("Contentdescription missing for box " + box.IDText);
        var dialog = BoxIcon.ResourceIn(box) is { } found
            ? Create(found.ResourceID) : GetInstance<ResourceInfoDialog>(DialogAssets.Require(nameof(ResourceInfoDialog)));
        dialog.m_deal = deal;
        dialog.m_buyGroup.Active = true;
        dialog.m_buyText.TextID = deal.Price.Value == 0 ? "MB_CLAIM" : "MB_BUY";
        dialog.m_buyPriceLabel.Prepare(deal.Price, overrideColor: true);
        dialog.m_buyPriceLabel.Object.Active = deal.Price.Value > 0;
        dialog.m_countText.Text = "×" + content?.Count;
        return dialog;
    }

    public void BuyClicked() => m_deal?.Take?.Invoke();

    /// <summary>Opens the dialog. For a resource without a description it closes at once.</summary>
    [Door("resource")]
    private static void Open(ResourceType.Type type) => Create(type).Show();

    public static ResourceInfoDialog Create(ResourceType.Type type)
    {
        var row = StaticData.Resources.Single(row => row.ResourceID == type);
        var dialog = GetInstance<ResourceInfoDialog>(DialogAssets.Require(nameof(ResourceInfoDialog)));
        if (string.IsNullOrEmpty(row.Description) || string.IsNullOrEmpty(row.TypeDescription))
            dialog.CloseImmediatelyOnShow = true;
        else
            dialog.Prepare(row);
        return dialog;
    }

    /// <summary>What the description says in numbers: what a ship costs in such pieces and from which level on she is sold, or how much of the resource the player can store.</summary>
    private static object[]? FactsOf(ResourcesRow row) => StaticData.Ships.FirstOrDefault(ship => ship.IDText == row.ShipID) is { } ship
        ? [ship.BuyPrice, ship.CaptainRequirement]
        : ZorthResources.Cap(row.ResourceID) is { } cap ? [PriceLabel.FormatCurrency(cap, false)] : null;

    private void Prepare(ResourcesRow row)
    {
        m_deal = null;
        m_buyGroup.Active = false;
        m_countText.Text = "";
        m_resourceIcon.Prepare(row, true);
        m_rarity.Object.Active = m_raritySeparator.Active = row.Rarity != null;
        if (row.Rarity is { } rarity)
        {
            m_rarity.TextID = ItemInfoDialog.GetRarityName(rarity);
            m_rarity.Text.Colour = ZorthColors.ForText(ZorthColors.Rarity(rarity));
        }
        m_name.TextID = row.ResourceName;
        m_type.TextID = row.TypeDescription;
        m_fluff.TextID = row.Fluff;
        m_description.SetTextAndArguments(row.Description, FactsOf(row));
        m_whereToFind.Active = row.AvailableFrom.Count > 0;
        for (var i = 0; i < m_places.Count; i++)
            m_places[i].Active = row.AvailableFrom.Contains((ResourcesRow.Availability)i);
        // Boxes hold the pieces of one ship after the other.
        if (!string.IsNullOrEmpty(row.ShipID) && ShipPieces.FindNextShip(ship => ShopController.Owns(ship.ID), ZorthResources.Get)?.IDText != row.ShipID)
            m_places[(int)ResourcesRow.Availability.BATTLE_BOX].Active = false;
    }
}
