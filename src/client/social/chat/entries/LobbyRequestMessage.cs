using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>An invitation to a custom battle that the player can accept or decline. It is removed together with the invitation.</summary>
public sealed class LobbyRequestMessage : QuestionMessage
{
    [Bound] private Label m_name = null!;
    [Bound] private CaptainIcon m_portrait = null!;
    private uint m_sender;
    private ulong m_lobby;

    public void Prepare(GroupMessage.LobbyInviteParams invite)
    {
        (m_sender, m_lobby) = (invite.sender.id, invite.lobby_id);
        m_name.Text = invite.sender.name;
        m_portrait.Prepare(invite.sender.badge);
        Prepare(invite.timestamp);
        Show("MI_LOBBY_INVITATION", Doors.Exists("lobby-accept"));
    }

    public override void Accept() => Doors.Open("lobby-accept", m_lobby);

    public override void Reject()
    {
        Doors.Open("lobby-reject", m_lobby);
        Show("MI_LOBBY_INVITATION", false);
    }

    public void OpenPlayerInfoDialog() => People.Show(m_sender);
}
