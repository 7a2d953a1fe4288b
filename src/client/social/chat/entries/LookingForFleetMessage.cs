using Zorth.Client.Social.Guilds;
using Zorth.Client.Social.Players;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Tells that a guild member looks for somebody to form a fleet with. A button accepts.</summary>
public sealed class LookingForFleetMessage : ChatMessage, IPointerClick
{
    [Bound] private Label m_sender = null!;
    private uint m_senderID;

    public void Prepare(string username, uint senderID, long timestamp_utc)
    {
        (m_sender.Text, m_senderID) = (username, senderID);
        Prepare(timestamp_utc);
    }

    public void FleetUp() => GroupController.Instance?.AcceptFleetProposal(m_senderID);

    public void OnPointerClick(PointerEvent e) => People.Show(m_senderID);
}
