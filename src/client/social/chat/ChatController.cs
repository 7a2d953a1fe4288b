using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Group = Zorth.Data.Group;

namespace Zorth.Client.Social.Chats;

/// <summary>Assigns channels to the windows of the chat, and passes every received message on to them.</summary>
public sealed partial class ChatController : SingletonBehaviour<ChatController>
{
    private sealed class OwnMessages
    {
        public string? ColorCode;
        public bool SenderPrefix;
    }

    /// <summary>The channel of inbox messages for all players. The inbox shows it together with the player's own.</summary>
    public static readonly GroupAddress SharedInbox = new(Group.Type.Global, 3);

    public static readonly GroupAddress PremiumChannel = new(Group.Type.Global, 5);

    /// <summary>Raised for each public channel that the server lists, with its id, its name, whether the player can read it, and whether the player can write there.</summary>
    public static readonly ZorthEvent<ulong, string, bool, bool> OnAddChatChannel = new();

    /// <summary>Raised with the id of the public channel that the server has selected for the player.</summary>
    public static readonly ZorthEvent<ulong> OnSelectedChatChannel = new();

    [Bound] private GlobalChatWindow m_globalChat = null!;
    [Bound] private GuildChatWindow m_guildChat = null!;
    [Bound] private ChatWindow m_inbox = null!;
    [Bound] private PrivateChats m_privateChats = null!;
    [Bound] private GuildChatWindow m_vipChat = null!;

    /// <summary>Up to which message each private chat is read, as far as the server knows.</summary>
    private readonly Dictionary<GroupAddress, uint> m_conversations = [];

    /// <summary>For developers: the colour of the messages that they write; null for the usual one.</summary>
    public static string? ChatColorCode
    {
        get => Account.Current.Get<OwnMessages>().ColorCode;
        set => Account.Current.Get<OwnMessages>().ColorCode = value;
    }

    /// <summary>Whether the player's messages start with the player's role, such as [MOD].</summary>
    public static bool SenderPrefix
    {
        get => Account.Current.Get<OwnMessages>().SenderPrefix;
        set => Account.Current.Get<OwnMessages>().SenderPrefix = value;
    }

    /// <summary>For moderators: who is banned from the public channels. Null until the server has sent it.</summary>
    public List<ChatBan>? ChatBans { get; private set; }

    private static GroupAddress OwnAddress => new(Group.Type.Client, PlayedMap.PlayerID);

    private ChatWindow[] Windows => field ??= [m_globalChat, m_guildChat, m_inbox, m_vipChat];

    protected override void OnStart()
    {
        this.Listen<GroupMembership>(OnGroupMembership);
        this.Listen<LeftGroup>(OnLeftGroup);
        this.Listen<ChatChannels>(OnChatChannels);
        this.Listen<ChatChannel>(OnChatChannel);
        m_globalChat.Prepare();
        m_globalChat.Group = null;
        m_guildChat.Group = null;
        if (GroupController.Instance?.GuildInfo is { } guild)
            ShowGuild(guild);
        m_vipChat.Group = null;
        OnPremiumChanged();
        m_inbox.Groups = [OwnAddress, SharedInbox];
        m_inbox.IsMessageHidden = IsHiddenInInbox;
        m_guildChat.IsMessageHidden = IsHiddenInGuild;
        m_privateChats.Prepare();
        this.Listen<Conversations>(OnConversations);
        this.Listen<NewConversation>(msg => m_privateChats.AddConversation(msg.conversation));
        ListenToRequests();
        ListenToPeople();
        this.Listen(Account.Current.OnPremiumChanged, OnPremiumChanged);
        this.Listen(ChatMessageLoader.OnMessageReceived, OnMessageReceived);
        this.Listen<ActiveChatBan>(m_globalChat.OnActiveBan);
        this.Listen<ChatBans>(msg => ChatBans = [.. msg.bans]);
        StartRoutine(RequestChatBans());
    }

    private static IEnumerator RequestChatBans()
    {
        while (InstanceController.Instance is not { ShowMapReceived: true })
            yield return null;
        if (Account.Current.HasPrivilege(Privilege.Flags.CHAT_MODERATOR))
            RealtimeConnection.Send(new GetChatBans { channel_address = 0 });
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        m_globalChat.UnPrepare();
    }

    public void OnMessageReceived(GroupMessage msg)
    {
        RemoveOldCopy(msg);
        foreach (var window in Windows)
            window.OnMessageReceived(msg);
        m_privateChats.OnMessageReceived(msg);
    }

    public PrivateChats PrivateChats => m_privateChats;

    /// <summary>The newest message of all windows. An inbox message with a gift comes first until the player has claimed that.</summary>
    public GroupMessage? NewestMessage => UnclaimedGift ?? NewestWindow?.Newest;

    private GroupMessage? UnclaimedGift =>
        m_inbox.FindLastMessage(static msg => msg.donation is { } gift && DonationController.Instance?.GetDonationsByMessageID(gift.donation_id).Count > 0);

    private static bool IsNewer(ChatWindow window, ChatWindow? than) => window.Newest is { chat: not null } line && line.timestamp_utc > (than?.Newest?.timestamp_utc ?? 0);

    private ChatWindow? NewestWindow
    {
        get
        {
            ChatWindow? newest = null;
            foreach (var window in Windows)
            {
                if (IsNewer(window, newest))
                    newest = window;
            }
            foreach (var (_, talk) in m_privateChats.Windows)
            {
                if (IsNewer(talk, newest))
                    newest = talk;
            }
            return newest;
        }
    }

    /// <summary>The number of messages in the inbox.</summary>
    public int InboxCount => m_inbox.MessageCount;

    /// <summary>The number of unread messages in the inbox.</summary>
    public int UnreadInboxCount => m_inbox.CountBubble?.Count ?? 0;

    /// <summary>The number of unread messages in private chats, the guild's chat and the inbox. Those in public channels don't count.</summary>
    public int UnreadCount
    {
        get
        {
            var count = m_privateChats.CountBubble.Count;
            foreach (var window in Windows)
                count += window == m_globalChat || window == m_vipChat ? 0 : window.CountBubble?.Count ?? 0;
            return count;
        }
    }

    /// <summary>Opens the window with the <see cref="NewestMessage"/>.</summary>
    public void OpenNewest()
    {
        if (UnclaimedGift != null)
            OpenPost();
        else if (NewestWindow is PrivateChatWindow talk)
            OpenTalk(talk.MemberInfo);
        else
            Open((NewestWindow ?? m_globalChat).Object);
    }

    [Door("post")]
    private static void OpenPost()
    {
        if (Instance is { } chat)
            Open(chat.m_inbox.Object);
    }

    private static void Open(SceneObject page)
    {
        if (ChatUI.Instance is { } chat && chat.SelectedTab?.Object != page)
            chat.SelectTab(page.Require<DialogTab>());
    }

    /// <summary>Opens the private chat with a player.</summary>
    [Door("talk")]
    private static void OpenTalk(MemberInfo who)
    {
        if (Instance is not { } chat)
            return;
        DialogManager.Instance?.PopAllDialogs();
        Open(chat.m_privateChats.Object);
        chat.m_privateChats.OpenConversation(who);
    }

    /// <summary>Removes all messages of a player, except for those in the inbox and in private chats.</summary>
    public void RemoveMessages(uint userid)
    {
        m_globalChat.RemoveMessages(userid);
        m_guildChat.RemoveMessages(userid);
        m_vipChat.RemoveMessages(userid);
    }

    /// <summary>Requests the newest messages of the guild's and of public channels again.</summary>
    private void RequestMessages()
    {
        m_globalChat.RequestMessages();
        m_guildChat.RequestMessages();
        m_vipChat.RequestMessages();
    }

    private void OnChatChannels(ChatChannels msg)
    {
        m_globalChat.ClearChannels();
        foreach (var channel in msg.channels)
            OnChatChannel(channel);
        OnSelectedChatChannel.Invoke(msg.selected_channel);
    }

    private static void OnChatChannel(ChatChannel channel) => OnAddChatChannel.Invoke(channel.group_id, channel.name, channel.readable, channel.writable);

    private void OnPremiumChanged()
    {
        var mayEnter = Account.Current.IsPremium(1) || Account.Current.HasPrivilege(Privilege.Flags.VIP_CHAT);
        if (mayEnter == (m_vipChat.Group != null))
            return;
        m_vipChat.Group = mayEnter ? PremiumChannel : null;
        m_vipChat.RequestMessages();
    }

    private void OnGroupMembership(GroupMembership msg)
    {
        // The guild's controller has handled the same message already.
        if (GroupAddress.FromRepr(msg.info.Group).Type == Group.Type.Guild && GroupController.Instance?.GuildInfo is { } guild)
            ShowGuild(guild);
    }

    private void OnLeftGroup(LeftGroup msg)
    {
        if (GroupAddress.FromRepr(msg.Group).Type != Group.Type.Guild)
            return;
        m_guildChat.ClearHistory();
        m_guildChat.LeaveGroup();
    }

    private void ShowGuild(GroupInfo guild)
    {
        if (m_guildChat.Group?.Repr != guild.Group)
            m_guildChat.Group = GroupAddress.FromRepr(guild.Group);
        if (m_guildChat.OldGroupId != guild.Group)
        {
            Log.Info("Group changed, reset sequence");
            m_guildChat.ResetGroupStats(guild.latest_message_sequence, Account.Current.ServerTime, guild.Group);
        }
        foreach (var proposal in guild.fleet_proposals)
            OnFleetProposalAdded(proposal);
        if (m_guildChat.IsOn)
        {
            GuildTabSelected();
            return;
        }
        m_guildChat.CountUnread(guild.latest_message_sequence);
        // Some unread messages may be hidden ones: loading them gives the right number.
        if (m_guildChat.CountBubble is { Count: > 0 })
            GuildTabSelected();
    }

    /// <summary>Requests the newest messages of the guild's chat if they aren't loaded yet. Called when it is opened.</summary>
    public void GuildTabSelected()
    {
        if (GroupController.Instance?.GuildInfo is not { } guild || m_guildChat.MessageCount >= m_guildChat.MESSAGES_PER_REQUEST || !m_guildChat.LoadMoreAvailable)
            return;
        var end = guild.latest_message_sequence + 1;
        m_guildChat.RequestMessages(end > m_guildChat.MESSAGES_PER_REQUEST ? end - m_guildChat.MESSAGES_PER_REQUEST : 0, end);
    }

    // Requests that the windows and their messages send.

    internal static void SendChat(Chat line) => RealtimeConnection.Send(line, Proto.Channel.Semantic.Chat);

    internal static void SelectChannel(ulong room) => RealtimeConnection.Send(new SelectChatChannel { group_id = room });

    internal static void OpenSurvey(uint id) => RealtimeConnection.Send(new OpenSurvey { id = id });
}
