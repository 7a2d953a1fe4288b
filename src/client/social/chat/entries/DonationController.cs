using Zorth.Client.Audio;
using Zorth.Client.Net;
using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>Keeps the gifts that are attached to messages in the player's inbox.</summary>
public sealed class DonationController : SingletonBehaviour<DonationController>
{
    public static readonly ZorthEvent OnChanged = new();

    private readonly Dictionary<ulong, List<InboxDonation>> m_donationsByMessageID = [];

    protected override void OnEnable() => this.Listen<InboxDonations>(OnInboxDonations);

    private void OnInboxDonations(InboxDonations msg)
    {
        m_donationsByMessageID.Clear();
        foreach (var message in msg.donations.GroupBy(donation => donation.message_id))
            m_donationsByMessageID[message.Key] = [.. message.OrderBy(donation => donation.id)];
        OnChanged.Invoke();
    }

    /// <summary>The gifts of a message; empty if they were claimed, or if the server hasn't sent them yet.</summary>
    public IReadOnlyList<InboxDonation> GetDonationsByMessageID(ulong messageID) => m_donationsByMessageID.GetValueOrDefault(messageID) ?? [];

    /// <summary>Asks the server for the gifts of a message.</summary>
    public void ClaimDonation(ulong messageID)
    {
        AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
        m_donationsByMessageID.Remove(messageID);
        RealtimeConnection.Send(new ClaimInboxDonationsForMessage { message_id = messageID });
    }
}
