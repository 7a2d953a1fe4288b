/*
 * Shows who asks, and turns the question into a confirmation as soon as the player answers. Accept
 * and Reject pass the stored user id to SocialController, then swap the text and hide the buttons
 * without waiting for a reply.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Chats;

/// <summary>A friend request that the player can accept or decline. The server's reply removes it.</summary>
public sealed class FriendRequestMessage : QuestionMessage
{
    [Bound] private Label m_name = null!;
    [Bound] private CaptainIcon m_portrait = null!;
    private uint m_userID;

    public void Prepare(MemberInfo minfo, uint userID, long timestamp_utc)
    {
        m_userID = userID;
        m_name.Text = minfo.name;
        m_portrait.Prepare(minfo.badge);
        Prepare(timestamp_utc);
        // Brings the buttons back if this view has shown an answered request before.
        Show("FRIEND_REQUEST", true);
    }

    public override void Accept()
    {
        SocialController.AddFriend(m_userID);
        Show("FRIEND_REQUEST_ACCEPTED", false);
    }

    public override void Reject()
    {
        SocialController.RemoveFriend(m_userID);
        Show("FRIEND_REQUEST_DECLINED", false);
    }

    public void OpenPlayerInfoDialog() => People.Show(m_userID, ReportContext.Chat(Group));
}
