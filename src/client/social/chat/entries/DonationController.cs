using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>The presents that lie in the player's post, by the message that brings them.</summary>
public sealed class DonationController : SingletonBehaviour<DonationController>
{
    public static readonly ZorthEvent OnChanged = new();

    private readonly Dictionary<ulong, List<InboxDonation>> m_donationsByMessageID = [];

    protected override void OnEnable() => this.Listen<InboxDonations>(OnInboxDonations);

    private void OnInboxDonations(InboxDonations msg)
    {
        m_donationsByMessageID.Clear();
        foreach (var letter in msg.donations.GroupBy(donation => donation.message_id))
            m_donationsByMessageID[letter.Key] = [.. letter.OrderBy(donation => donation.id)];
        OnChanged.Invoke();
    }

    /// <summary>Empty for a message whose presents haven't been told yet, or were taken.</summary>
    public IReadOnlyList<InboxDonation> GetDonationsByMessageID(ulong messageID) => m_donationsByMessageID.GetValueOrDefault(messageID) ?? [];

    public void ClaimDonation(ulong messageID)
    {
        m_donationsByMessageID.Remove(messageID);
        RealtimeConnection.Send(new ClaimInboxDonationsForMessage { message_id = messageID });
    }
}
