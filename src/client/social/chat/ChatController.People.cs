/*
 * Keeps the people in the private chats in step with the friend list and the guild, and tracks how
 * far each chat is read. ListenToPeople subscribes to the social events and then adds those who
 * are already known. The read positions are in m_conversations, which the server's Conversations
 * message fills; SaveConversation and RemoveConversation change it and tell the server.
 */
using Zorth.Client.Net;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>The part for private chats: with whom the player can have one, and up to which message each is read.</summary>
public sealed partial class ChatController
{
    /// <summary>
    /// OnStart calls this after m_privateChats.Prepare(), as the end of this method adds people at
    /// once.
    /// </summary>
    private void ListenToPeople()
    {
        var people = m_privateChats;
        this.Listen(SocialController.OnFriendAdded, FriendAdded);
        this.Listen(SocialController.OnFriendRemoved, FriendRemoved);
        this.Listen(SocialController.OnFriendOnline, (id, _) => people.OnlineStatusChanged(id));
        this.Listen(SocialController.OnGuildMemberOnline, (id, _) => people.OnlineStatusChanged(id));
        this.Listen(SocialController.OnFriendOffline, people.OnlineStatusChanged);
        this.Listen(SocialController.OnGuildMemberOffline, people.OnlineStatusChanged);
        // RemoveMessages spares the private chats, so the person has to be removed from them
        // separately.
        this.Listen(SocialController.OnPlayerBlocked, friend =>
        {
            RemoveMessages(friend.info.id);
            people.RemovePerson(friend.info);
        });
        // Blocking deleted the player's messages from the windows, so they are requested again.
        // Only a current guild mate is added back here.
        this.Listen(SocialController.OnPlayerUnblocked, friend =>
        {
            if (GroupController.Instance?.GuildInfo?.GetMemberOrDefault(friend.info.id) is { } mate)
                people.AddPerson(mate);
            RequestMessages();
            people.ReloadMessages(friend.info.id);
        });
        this.Listen(GroupController.OnGroupJoined, guild => guild.members.ForEach(people.AddPerson));
        this.Listen(GroupController.OnMemberJoined, (_, member) => people.AddPerson(member));
        this.Listen(GroupController.OnMemberAccepted, (_, member) => people.AddPerson(member));
        this.Listen(GroupController.OnMemberLeft, (_, member) => people.RemovePerson(member));
        this.Listen(GroupController.OnMemberKicked, (_, member) => people.RemovePerson(member));
        this.Listen(GroupController.OnGroupLeft, guild => guild.members.ForEach(people.RemovePerson));
        // Those that the server sent before this object existed.
        foreach (var friend in SocialController.Instance?.Friends.Values ?? [])
            FriendAdded(friend);
        // Without a guild this does nothing; OnGroupJoined adds the members later.
        GroupController.Instance?.GuildInfo?.members.ForEach(people.AddPerson);
    }

    private void FriendAdded(Friend friend)
    {
        // A request that is still open gives no private chat; the friendship has to be mutual.
        if (friend.status == FriendStatus.Status.MUTUAL)
            m_privateChats.AddPerson(friend.info);
        // A received request becomes an inbox entry. Any other status removes it, so the entry
        // goes away once the request is accepted; without an entry RemoveEntry does nothing.
        if (friend.status == FriendStatus.Status.RECEIVED)
            CreateFriendInvite(friend);
        else
            RemoveEntry(m_inbox, "friend", friend.info.id);
    }

    private void FriendRemoved(Friend friend)
    {
        RemoveEntry(m_inbox, "friend", friend.info.id);
        m_privateChats.RemovePerson(friend.info);
    }

    private void OnConversations(Conversations msg)
    {
        // The message replaces the whole list: a chat that it doesn't contain loses its known
        // position.
        m_conversations.Clear();
        foreach (var conversation in msg.conversations)
        {
            m_conversations[GroupAddress.FromRepr(conversation.group_id)] = conversation.sequence_seen;
            m_privateChats.AddConversation(conversation);
        }
    }

    /// <summary>Tells the server up to which message a private chat is read, unless it knows that already.</summary>
    public void SaveConversation(GroupAddress otherParty, uint seenSequence)
    {
        // Positions only move forward: with 40 known, 38 and 40 send nothing, while 41 is stored
        // and sent. A chat without a known position is sent whatever the number, even 0.
        if (m_conversations.TryGetValue(otherParty, out var known) && known >= seenSequence)
            return;
        // Stored without waiting for an answer, so a second call with the same number sends
        // nothing.
        m_conversations[otherParty] = seenSequence;
        RealtimeConnection.Send(new SaveConversation { conversation = new Conversation { group_id = otherParty.Repr, sequence_seen = seenSequence } });
    }

    public void RemoveConversation(GroupAddress otherParty, uint seenSequence)
    {
        // Once the position is forgotten, the next SaveConversation for this party is sent even
        // with a lower number.
        m_conversations.Remove(otherParty);
        RealtimeConnection.Send(new RemoveConversation { conversation = new Conversation { group_id = otherParty.Repr, sequence_seen = seenSequence } });
    }
}
