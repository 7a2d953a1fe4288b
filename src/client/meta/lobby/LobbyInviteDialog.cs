/*
 * Offers mutual friends and guild members who are not yet in the lobby, and collects the chosen
 * ids until SendInvites passes them to LobbyController. Fill builds both lists, and the tabs read
 * them through Members and report choices through OnValueChange. Renew keeps lists and choices in
 * step with the lobby, and ShowCapacity follows each change.
 */
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>Lets the host select friends and guild members and invite them to a custom battle.</summary>
public sealed class LobbyInviteDialog : Dialog
{
    [Bound] private Label m_capacity = null!;
    [Bound] private ControlGroup m_button = null!;
    [Bound] private List<LobbyInviteDialogTab> m_pages = [];
    private readonly List<uint> m_invites = [];
    private readonly List<MemberInfo> m_guildMembers = [];
    private readonly SortedList<(bool IsAway, string Name, uint Id), MemberInfo> m_friends = [];

    public static LobbyInviteDialog Create()
    {
        var dialog = GetInstance<LobbyInviteDialog>(DialogAssets.Require(nameof(LobbyInviteDialog)));
        dialog.Prepare();
        return dialog;
    }

    public void Prepare()
    {
        m_invites.Clear();
        Fill();
        foreach (var page in m_pages)
            page.Object.Active = page == m_pages[0];
        ShowCapacity();
    }

    /// <summary>Updates the lists when players join the lobby or are invited elsewhere.</summary>
    protected override void OnEnable()
    {
        this.Listen(LobbyController.OnChanged, Renew);
        // A restored dialog does not pass through Create, so it catches up here with changes to
        // the lobby.
        if (IsBeingRestored)
            Renew();
    }

    private void Renew()
    {
        if (LobbyController.Instance is not { } lobby)
            return;
        // Someone who has joined would otherwise count twice, as a player and as a choice.
        m_invites.RemoveAll(lobby.HasPlayer);
        if (m_friends.Values.Concat(m_guildMembers).Any(member => lobby.HasPlayer(member.id)))
        {
            Fill();
            foreach (var page in m_pages.Where(page => page.IsOn))
                page.Renew();
        }
        ShowCapacity();
    }

    private void Fill()
    {
        m_friends.Clear();
        m_guildMembers.Clear();
        if (LobbyController.Instance is not { } lobby)
            return;
        // Online friends come first. The id is part of the key, because two friends may have the same name.
        foreach (var friend in SocialController.Instance?.Friends.Values ?? [])
        {
            if (friend.status == Data.FriendStatus.Status.MUTUAL && !lobby.HasPlayer(friend.info.id))
                m_friends[(!SocialController.Instance!.IsOnline(friend.info.id), friend.info.name, friend.info.id)] = friend.info;
        }
        m_guildMembers.AddRange(GroupController.Instance?.GuildInfo?.members.Where(member => !lobby.HasPlayer(member.id)) ?? []);
    }

    public IReadOnlyList<MemberInfo> Members(LobbyInviteDialogTab.Type type) => type == LobbyInviteDialogTab.Type.Friends ? [.. m_friends.Values] : m_guildMembers;

    public bool IsChosen(uint id) => m_invites.Contains(id);

    public void OnValueChange(bool value, uint id)
    {
        // Removed first, so that reporting the same choice twice leaves one entry.
        m_invites.Remove(id);
        if (value)
            m_invites.Add(id);
        ShowCapacity();
    }

    private void ShowCapacity()
    {
        var lobby = LobbyController.Instance?.Lobby;
        var (count, capacity) = ((lobby?.players.Count ?? 0) + m_invites.Count, lobby?.capacity ?? 0);
        m_capacity.Text = $"({count}/{capacity})";
        // With capacity 10 and 8 players, two choices give 10/10 and enable the button; a third
        // gives 11/10 and disables it. Without a lobby the capacity is 0, so it stays disabled.
        m_button.Interactable = count <= capacity && m_invites.Count > 0;
    }

    public void SendInvites()
    {
        if (LobbyController.Instance is not { Lobby: { } lobby } controller || lobby.players.Count + m_invites.Count > lobby.capacity)
            return;
        // InvitePlayer adds each player at once, so the next team choice sees it: from 2 against
        // 2, the first goes to team 1 and the second to team 2.
        foreach (var id in m_invites)
            controller.InvitePlayer(id);
        // InvitePlayer does not raise this itself. Renew listens to it and removes entries from
        // m_invites, which must not happen while the loop runs over that list.
        LobbyController.OnChanged.Invoke();
        Pop();
    }
}
