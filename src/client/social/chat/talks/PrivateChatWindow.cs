/*
 * Connects one conversation to the list that owns it. PrivateChats creates the window inactive and
 * sets Owner and Group before activating it, which OnEnable relies on. The window counts its
 * unread messages itself, and the owner adds up the counts of all windows whenever
 * UpdateUnreadCount is called.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>The private chat with one other player.</summary>
public sealed class PrivateChatWindow : ChatWindow
{
    [Bound] private PrivateChatButton m_chatTitle = null!;
    [Bound] private SceneObject m_removeChatButton = null!;
    [Bound] private SceneObject m_write = null!;
    [Bound] private SceneObject m_blocked = null!;
    [Bound] private FleetPanel m_fleet = null!;
    private MemberInfo m_memberInfo = new();

    /// <summary>The list that this chat belongs to.</summary>
    public PrivateChats Owner { get; set; } = null!;

    /// <summary>The number of messages that came while the chat wasn't open.</summary>
    public int NewMessageCount { get; set; }

    public MemberInfo MemberInfo => m_memberInfo;

    /// <summary>Whether a player is a friend or a member of the same guild, and not blocked.</summary>
    public static bool IsInContact(uint id) => !KnownPlayers.IsBlocked(id)
        && (SocialController.Instance?.IsFriend(id) == true || GroupController.Instance?.GuildInfo?.GetMemberOrDefault(id) != null);

    /// <summary>
    /// Also called again for the same person, when their data, online state or block changes, so it
    /// sets each part both ways.
    /// </summary>
    public void Prepare(MemberInfo info)
    {
        m_memberInfo = info;
        // The handler reads Group at the click, not now. Unread is 0, as opening the chat resets
        // the count.
        m_chatTitle.Prepare(info, 0, false, who => People.Show(who.id, ReportContext.Chat(Group)));
        // Friends and guild members who aren't blocked don't get this button.
        m_removeChatButton.Active = !IsInContact(info.id);
        m_blocked.Active = KnownPlayers.IsBlocked(info.id);
        m_write.Active = !m_blocked.Active;
        m_fleet.Prepare(info);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // Must precede UpdateUnreadCount, which sums this value into the number on the tab.
        NewMessageCount = 0;
        Owner.UpdateUnreadCount();
        UpdateSeenMessages();
        this.Listen(SocialController.OnPlayerBlocked, BlockChanged);
        this.Listen(SocialController.OnPlayerUnblocked, BlockChanged);
        InputField?.SharesEscape = true;
    }

    private void BlockChanged(Friend friend)
    {
        // The person's data is the same; preparing again rereads the block and switches between
        // the input and the notice.
        if (friend.info.id == m_memberInfo.id)
            Prepare(m_memberInfo);
    }

    protected override void IncrementMessageCounter()
    {
        NewMessageCount++;
        Owner.UpdateUnreadCount();
    }

    /// <summary>Tells the server that the player has read all messages, if the last one is the other player's.</summary>
    public override void UpdateSeenMessages()
    {
        // Nothing is sent if there is no message yet, if the sender isn't a user, or if the player
        // wrote the newest one. Otherwise its sequence number marks how far the player has read.
        if (Newest is { } newest && Group is { } group && GroupAddress.FromRepr(newest.sender).GetUserIdIfUser() is { } sender && sender != PlayedMap.PlayerID)
            ChatController.Instance?.SaveConversation(group, newest.sequence);
    }

    public void CloseWindow() => Owner.ClosePrivateChat();

    public void RemoveConversation()
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_REMOVE_CONVERSATION");
        dialog.SetText("MI_CONFIRM_REMOVE_CONVERSATION", m_memberInfo.name);
        dialog.SetButtonText("MB_OK");
        dialog.SetOk(() =>
        {
            // The dialog closes first, because the owner then destroys this window.
            dialog.Close();
            Owner.RemoveConversation(m_memberInfo.id);
        });
        dialog.Show();
    }

    public void Unblock() => Doors.Open("unblock-player", m_memberInfo.id);
}
