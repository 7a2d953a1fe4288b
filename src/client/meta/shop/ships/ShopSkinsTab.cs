using Zorth.Engine;
using Zorth.Platform;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The paints for sale, tried on the ship itself.</summary>
public sealed class ShopSkinsTab : ShipBerthPage
{
    public static readonly ZorthEvent OnEnterSkinShop = new();
    public static readonly ZorthEvent<ShipSkinsRow> OnSkinPreviewed = new();
    public static readonly ZorthEvent<ShipSkinsRow> OnSkinPurchased = new();

    [Bound] private SceneObject m_allSkinsContainer = null!;
    [Bound] private SceneObject m_skinEntry = null!;
    [Bound] private SceneObject m_noSkinsText = null!;
    private readonly List<ShopSkinEntry> m_entries = [];
    private ShipSkinsRow? m_previewed;

    protected override void OnEnable()
    {
        m_previewed = null;
        base.OnEnable();
        OnEnterSkinShop.Invoke();
    }

    protected override void Refresh()
    {
        if (Ships.Ship is not { } ship)
            return;
        if (m_previewed?.ShipType != ship.IDText)
            m_previewed = null;
        var paints = StaticData.ShipSkins.Where(paint => paint.ShipType == ship.IDText).OrderBy(paint => paint.ID).ToList();
        m_noSkinsText.Active = paints.Count == 0;
        // They stay while balances are told: their prices are listening, too.
        for (var i = m_entries.Count; i < paints.Count; i++)
            m_entries.Add(m_skinEntry.Copy(m_allSkinsContainer).Require<ShopSkinEntry>());
        for (var i = 0; i < m_entries.Count; i++)
        {
            m_entries[i].Object.Active = i < paints.Count;
            if (i < paints.Count)
                m_entries[i].Initialize(this, paints[i], paints[i] == m_previewed);
        }
        Ships.Wear(m_previewed);
    }

    protected override void Added(InventoryItemBase thing)
    {
        base.Added(thing);
        if (thing.BaseData is ShipSkinsRow paint)
            OnSkinPurchased.Invoke(paint);
    }

    /// <summary>Shows a paint on the ship; a second time takes it off again.</summary>
    public void Preview(ShipSkinsRow paint)
    {
        m_previewed = m_previewed == paint ? null : paint;
        Refresh();
        if (m_previewed != null)
            OnSkinPreviewed.Invoke(paint);
    }

    public void Buy(ShipSkinsRow paint)
    {
        var question = GenericConfirmationDialog.Create(isWanted =>
        {
            DialogManager.Instance?.CloseCurrent();
            if (isWanted)
                ShopController.BuyPaint(paint);
        });
        question.SetTitle("MT_BUY_SKIN");
        question.SetText(m_previewed == paint ? "MI_BUY_SKIN" : "MI_NOT_PREVIEWED");
        question.SetIcon(Content.Load<Sprite>("models/paint-pot paint=" + (ShipSkinHelperComponent.ColourOf(paint.Texture) ?? "#FFFFFF")), null);
        // Where the law on payment services holds, the price is named once more.
        question.ShowPrice(PaymentServices.IsPaymentServicesActApplicable);
        question.Show();
    }
}
