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

/// <summary>Decides which channel each view of the chat shows, and brings every message to them.</summary>
public sealed partial class ChatController : SingletonBehaviour<ChatController>
{
    private sealed class OwnLines
    {
        public string? ColorCode;
        public bool SenderPrefix;
    }

    /// <summary>The post of all, shown with the player's own.</summary>
    public static readonly GroupAddress SharedInbox = new(Group.Type.Global, 3);

    public static readonly GroupAddress PremiumChannel = new(Group.Type.Global, 5);

    /// <summary>Raised with id, name, readable and writable of each room that the server lists.</summary>
    public static readonly ZorthEvent<ulong, string, bool, bool> OnAddChatChannel = new();

    public static readonly ZorthEvent<ulong> OnSelectedChatChannel = new();

    [Bound] private GlobalChatWindow m_globalChat = null!;
    [Bound] private GuildChatWindow m_guildChat = null!;
    [Bound] private ChatWindow m_inbox = null!;
    [Bound] private PrivateChats m_privateChats = null!;
    [Bound] private GuildChatWindow m_vipChat = null!;

    /// <summary>Up to which message the server knows that the player has read, by talk.</summary>
    private readonly Dictionary<GroupAddress, uint> m_conversations = [];

    /// <summary>A developer's colour for the own lines; null for none.</summary>
    public static string? ChatColorCode
    {
        get => Account.Current.Get<OwnLines>().ColorCode;
        set => Account.Current.Get<OwnLines>().ColorCode = value;
    }

    /// <summary>Whether the own lines carry what the player is, such as [MOD].</summary>
    public static bool SenderPrefix
    {
        get => Account.Current.Get<OwnLines>().SenderPrefix;
        set => Account.Current.Get<OwnLines>().SenderPrefix = value;
    }

    /// <summary>Who may not write in the rooms; none before the server has told a moderator.</summary>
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
            FollowGuild(guild);
        m_vipChat.Group = null;
        OnPremiumChanged();
        m_inbox.Groups = [OwnAddress, SharedInbox];
        m_inbox.IsMessageHidden = IsHiddenInInbox;
        m_guildChat.IsMessageHidden = IsHiddenInGuild;
        m_privateChats.Prepare();
        this.Listen<Conversations>(OnConversations);
        this.Listen<NewConversation>(msg => m_privateChats.AddConversation(msg.conversation));
        FollowSubjects();
        FollowPeople();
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
        TakeAwayOldNews(msg);
        foreach (var window in Windows)
            window.OnMessageReceived(msg);
        m_privateChats.OnMessageReceived(msg);
    }

    public PrivateChats PrivateChats => m_privateChats;

    /// <summary>What was said last, wherever it was; a letter with a present goes before it until that is taken.</summary>
    public GroupMessage? NewestLine => WaitingPresent ?? NewestWindow?.Newest;

    private GroupMessage? WaitingPresent =>
        m_inbox.FindLastMessage(static msg => msg.donation is { } present && DonationController.Instance?.GetDonationsByMessageID(present.donation_id).Count > 0);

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

    public int LettersInPost => m_inbox.MessageCount;

    /// <summary>Letters that haven't been looked at.</summary>
    public int UnreadPost => m_inbox.CountBubble?.Count ?? 0;

    /// <summary>What waits for the player on any page; what strangers say to each other is counted on the pages of their rooms alone.</summary>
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

    /// <summary>Opens the page where <see cref="NewestLine"/> stands.</summary>
    public void OpenNewest()
    {
        if (WaitingPresent != null)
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

    /// <summary>Opens the player's talk with somebody, whoever it is.</summary>
    [Door("talk")]
    private static void OpenTalk(MemberInfo who)
    {
        if (Instance is not { } chat)
            return;
        DialogManager.Instance?.PopAllDialogs();
        Open(chat.m_privateChats.Object);
        chat.m_privateChats.OpenConversation(who);
    }

    /// <summary>Takes away what a player has said to all; the post keeps it.</summary>
    public void RemoveMessages(uint userid)
    {
        m_globalChat.RemoveMessages(userid);
        m_guildChat.RemoveMessages(userid);
        m_vipChat.RemoveMessages(userid);
    }

    /// <summary>Asks anew for the newest of what was said where many talk.</summary>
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
        // The guild's controller has heard the same message before.
        if (GroupAddress.FromRepr(msg.info.Group).Type == Group.Type.Guild && GroupController.Instance?.GuildInfo is { } guild)
            FollowGuild(guild);
    }

    private void OnLeftGroup(LeftGroup msg)
    {
        if (GroupAddress.FromRepr(msg.Group).Type != Group.Type.Guild)
            return;
        m_guildChat.ClearHistory();
        m_guildChat.LeaveGroup();
    }

    private void FollowGuild(GroupInfo guild)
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
        // Not all of it is news that can be seen.
        if (m_guildChat.CountBubble is { Count: > 0 })
            GuildTabSelected();
    }

    /// <summary>The page of the guild was chosen: its last lines are asked for, if they aren't there.</summary>
    public void GuildTabSelected()
    {
        if (GroupController.Instance?.GuildInfo is not { } guild || m_guildChat.MessageCount >= m_guildChat.MESSAGES_PER_REQUEST || !m_guildChat.LoadMoreAvailable)
            return;
        var end = guild.latest_message_sequence + 1;
        m_guildChat.RequestMessages(end > m_guildChat.MESSAGES_PER_REQUEST ? end - m_guildChat.MESSAGES_PER_REQUEST : 0, end);
    }

    // What the windows and their lines send.

    internal static void Say(Chat line) => RealtimeConnection.Send(line, Proto.Channel.Semantic.Chat);

    internal static void SelectChannel(ulong room) => RealtimeConnection.Send(new SelectChatChannel { group_id = room });

    internal static void OpenSurvey(uint id) => RealtimeConnection.Send(new OpenSurvey { id = id });
}
