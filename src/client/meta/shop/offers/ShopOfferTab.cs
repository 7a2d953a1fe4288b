using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Lists the offers of one type of placement on a page of the shop.</summary>
public sealed class ShopOfferTab : Behaviour
{
    [Bound] private OfferPlacementRow.PlacementType m_placementType;
    [Bound] private SceneObject m_offerTemplate = null!;
    [Bound] private SceneObject m_offerRoot = null!;

    /// <summary>Shown if there are no offers.</summary>
    [Bound] private SceneObject? m_nothing;
    private readonly List<Offer> m_offers = [];

    protected override void OnEnable()
    {
        this.Listen(OfferController.OnOfferAdded, _ => Prepare(null));
        this.Listen(OfferController.OnOfferExpired, Prepare);
        Prepare(null);
    }

    /// <param name="leaving">An offer that is about to be removed, and is left out.</param>
    private void Prepare(TargetedOffer? leaving)
    {
        var offers = OfferController.Instance?.In(m_placementType).Where(offer => offer != leaving).ToList() ?? [];
        while (m_offers.Count < offers.Count)
            m_offers.Add(m_offerTemplate.Copy(m_offerRoot).Require<Offer>());
        for (var i = 0; i < m_offers.Count; i++)
        {
            m_offers[i].Object.Active = i < offers.Count;
            if (i >= offers.Count)
                continue;
            m_offers[i].Prepare(offers[i]);
            if (OfferController.OfferSeenDay(offers[i]) == 0)
                OfferController.SetOfferSeen(offers[i], "shop");
        }
        m_offerRoot.Active = offers.Count > 0;
        m_nothing?.Active = offers.Count == 0;
        ShopUI.Instance?.ShowOfferBadge();
    }
}
