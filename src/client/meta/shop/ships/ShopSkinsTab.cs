/*
 * Lists the skins of the ship selected in the carousel, previews them on it and asks before one is
 * bought. Refresh draws everything from the selected ship and m_previewed, so a change of either
 * has to be followed by a call to it. Buy checks the level and then asks with one of two dialogs,
 * which both lead to BuyNow. The steps are reported as tutorial triggers along the way.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>The shop's page that sells skins. They can be previewed on the ship.</summary>
public sealed class ShopSkinsTab : ShipBerthPage
{
    [Bound] private SceneObject m_allSkinsContainer = null!;
    [Bound] private SceneObject m_skinEntry = null!;
    [Bound] private SceneObject m_noSkinsText = null!;
    private readonly List<ShopSkinEntry> m_entries = [];
    /// <summary>
    /// Null means that the applied skin is shown. Refresh clears it if it belongs to another ship
    /// than the selected one.
    /// </summary>
    private ShipSkinsRow? m_previewed;

    protected override void OnEnable()
    {
        // Must come before base.OnEnable, which calls Refresh and would otherwise show the last
        // preview again.
        m_previewed = null;
        Ships.IsRound = true;
        base.OnEnable();
        RaiseEntered(TutorialRow.Trigger.ENTER_SKIN_SHOP);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        // The carousel is shared with other pages, and ShopShipsTab doesn't set this flag, so it
        // would keep going round there.
        Ships.IsRound = false;
    }

    protected override void Refresh()
    {
        if (Ships.Ship is not { } ship)
            return;
        if (m_previewed?.ShipType != ship.IDText)
            m_previewed = null;
        var skins = StaticData.ShipSkins.Where(skin => skin.ShipType == ship.IDText).OrderBy(skin => skin.ID).ToList();
        m_noSkinsText.Active = skins.Count == 0;
        // Entries are reused and not destroyed, because their prices listen to the event that has led here.
        for (var i = m_entries.Count; i < skins.Count; i++)
            m_entries.Add(m_skinEntry.Copy(m_allSkinsContainer).Require<ShopSkinEntry>());
        // With 5 entries from an earlier ship and 3 skins now, entries 0 to 2 are filled anew and
        // 3 and 4 are hidden.
        for (var i = 0; i < m_entries.Count; i++)
        {
            m_entries[i].Object.Active = i < skins.Count;
            if (i < skins.Count)
                m_entries[i].Initialize(this, skins[i], skins[i] == m_previewed);
        }
        // Needed at each refresh, because the carousel makes a new figure when a ship is chosen,
        // and that doesn't have the preview yet.
        Ships.ShowSkin(m_previewed);
    }

    protected override void Added(InventoryItemBase thing)
    {
        base.Added(thing);
        if (thing.BaseData is ShipSkinsRow)
            RaiseEntered(TutorialRow.Trigger.SKIN_PURCHASED);
    }

    /// <summary>Shows a skin on the ship, or the applied one again if it was previewed already.</summary>
    public void Preview(ShipSkinsRow skin)
    {
        m_previewed = m_previewed == skin ? null : skin;
        Refresh();
        // Ending a preview raises no trigger.
        if (m_previewed != null)
            RaiseEntered(TutorialRow.Trigger.SKIN_PREVIEWED);
    }

    private static void RaiseEntered(TutorialRow.Trigger trigger) => Account.Current.OnEntered.Invoke(trigger);

    /// <summary>
    /// Also false if the skin's ShipType has no ship row.
    /// </summary>
    private static bool IsForOwnShip(ShipSkinsRow skin) => BaseItemRow.GetRow<ShipRow>(skin.ShipType) is { } ship && ShopController.Owns(ship.ID);

    public void Buy(ShipSkinsRow skin)
    {
        // Skins can be previewed at any level, but not bought.
        if (!StaticData.IsUnlocked(Unlock.Bit.SKINS, (int)Captain.Level))
        {
            FeatureLockedDialog.Create().PrepareSkins().Show();
            return;
        }
        RaiseEntered(TutorialRow.Trigger.SKIN_PURCHASE_INIT);
        void BuyNow()
        {
            RaiseEntered(TutorialRow.Trigger.SKIN_PURCHASE_CONFIRMED);
            ShopController.BuySkin(skin);
        }
        var icon = Content.Load<Sprite>("models/paint-pot paint=" + (ShipSkinHelperComponent.ColourOf(skin.Texture) ?? "#FFFFFF"));
        // While the skin tutorial is active, the general confirmation below is used even if the
        // law applies.
        if (PaymentServices.IsPaymentServicesActApplicable && !ShipSkinsUtils.IsSkinTutorialActive)
        {
            BuySkinDialog.Create(() =>
            {
                // Closes the question before the purchase starts. The other way round, a dialog
                // opened by the purchase could be the current one and be closed instead.
                DialogManager.Instance?.CloseCurrent();
                BuyNow();
            }, skin.SkinPrice, icon).Show();
            return;
        }
        var question = GenericConfirmationDialog.Create(isWanted =>
        {
            // Either answer closes the question, but only consent buys.
            DialogManager.Instance?.CloseCurrent();
            if (isWanted)
                BuyNow();
        });
        question.SetTitle("MT_BUY_SKIN");
        // A missing ship matters more than a missing preview: its text is chosen first, whether or
        // not the skin is previewed. For an owned ship the text depends on whether this very skin
        // is on show.
        question.SetText(!IsForOwnShip(skin) ? "MI_BUY_SKIN_WITHOUT_SHIP" : m_previewed == skin ? "MI_BUY_SKIN" : "MI_NOT_PREVIEWED");
        question.SetIcon(icon, null);
        question.Price?.Prepare(skin.SkinPrice);
        question.ShowPrice(true);
        question.Show();
    }
}
