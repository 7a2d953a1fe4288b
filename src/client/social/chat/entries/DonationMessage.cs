/*
 * Builds one label per gift below an inbox message and pays the gifts out on a click. Prepare
 * stores the donation's id and calls ShowDonations, which looks the gifts up in DonationController
 * by that id and runs again whenever OnChanged fires. The price labels double as the record of
 * what Claim credits, so what is on display decides which resources are added.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>An inbox message with gifts, and a button that claims them.</summary>
public sealed class DonationMessage : ChatMessage, IPointerClick
{
    /// <summary>From this id on, a bundle id means an item: its id is what remains.</summary>
    private const uint FirstItem = 10_000_000;

    [Bound] private PriceLabel m_resourcePrefab = null!;
    [Bound] private ItemLabel m_itemPrefab = null!;
    [Bound] private Label m_sender = null!;
    [Bound] private Label m_message = null!;
    [Bound] private SceneObject m_contentLayout = null!;
    /// <summary>
    /// The subset of labels that show a resource. Claim reads the amounts back from them, so item
    /// labels must stay out.
    /// </summary>
    private readonly List<PriceLabel> m_priceLabels = [];
    private readonly List<SceneObject> m_labels = [];
    private uint? m_id;
    private ulong m_donationID;

    public void Prepare(uint? senderId, long timestamp_utc, Func<string> sender, Func<string> message, ulong donationID)
    {
        (m_id, m_donationID) = (senderId, donationID);
        m_sender.SetText(sender);
        m_message.SetText(message);
        Prepare(timestamp_utc);
        ShowDonations();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // The server may send the gifts after the message.
        this.Listen(DonationController.OnChanged, ShowDonations);
    }

    private void ShowDonations()
    {
        // Clearing is enough here, because the objects of these labels are also in m_labels and
        // are destroyed through it. Without this reset, a second run would leave Claim with
        // destroyed labels and count their prices again.
        m_priceLabels.Clear();
        foreach (var label in m_labels)
            label.Destroy();
        m_labels.Clear();
        // The prefabs serve as templates and stay hidden; Add and AddItem activate each copy.
        m_resourcePrefab.Object.Active = m_itemPrefab.Object.Active = false;
        foreach (var donation in DonationController.Instance?.GetDonationsByMessageID(m_donationID) ?? [])
        {
            if (donation.resource is { } resource)
            {
                Add(new Price(resource.type, (int)resource.amount));
            }
            else if (donation is { bundle_idSpecified: true, bundle_id: < FirstItem })
            {
                // Single throws if the table has no row with this id, or more than one.
                var bundle = StaticData.Bundles.Data.Single(row => row.ID == donation.bundle_id);
                foreach (var price in bundle.Resources)
                    Add(price);
                foreach (var item in bundle.Items)
                    AddItem().Prepare(item);
            }
            else if (donation.bundle_idSpecified)
            {
                // Bundle id 10,000,005 isn't below FirstItem, so it arrives here and becomes item
                // 5.
                AddItem().Prepare(donation.bundle_id - FirstItem);
            }
        }
    }

    private void Add(Price price)
    {
        var label = m_resourcePrefab.Object.Copy(m_contentLayout, "Present").Require<PriceLabel>();
        label.Object.Active = true;
        label.Prepare(price, overrideColor: true, showIconWhenZero: true);
        m_priceLabels.Add(label);
        m_labels.Add(label.Object);
    }

    private ItemLabel AddItem()
    {
        var label = m_itemPrefab.Object.Copy(m_contentLayout, "Present");
        label.Active = true;
        m_labels.Add(label);
        return label.Require<ItemLabel>();
    }

    public void Claim()
    {
        DonationController.Instance?.ClaimDonation(m_donationID);
        // Items get no effect and no local credit here, as their labels aren't in this list.
        foreach (var label in m_priceLabels)
        {
            if (label.Cost is not { } gain)
                continue;
            EffectController.Instance?.Spawn(gain.Type, CanvasCameras.ToScreen(label.Transform.Position, label.GetInParents<Canvas>()?.Camera), (uint)gain.Value);
            ZorthResources.Add(gain.Type, gain.Value, false, true);
        }
        // Comes last, since the loop above still needs the positions of the labels.
        ChatController.Instance?.RemoveDonationMessage(m_donationID);
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (m_id is { } id)
            People.Show(id, ReportContext.Chat(Group));
    }
}
