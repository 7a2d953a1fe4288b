/*
 * Asks the dialog for the members of this tab's type on each enabling and lets the recycling list
 * fill its rows by index. Whether a row is chosen is looked up in the dialog, so reused rows show
 * the right toggle.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>A page with the friends or the guild members who can be invited to a custom battle.</summary>
public sealed class LobbyInviteDialogTab : DialogTab
{
    public enum Type
    {
        Friends,
        Guilds,
    }

    [Bound] private LobbyInviteDialog m_dialog = null!;
    [Bound] private Type m_type;
    [Bound] private RecyclingScroll m_list = null!;
    [Bound] private SceneObject m_empty = null!;
    private IReadOnlyList<MemberInfo> m_members = [];

    protected override void OnCreate() => m_list.OnPopulate += (row, index) =>
        row.Require<LobbyInvitePlayerEntry>().Prepare(m_members[index], m_dialog.OnValueChange, m_dialog.IsChosen(m_members[index].id));

    protected override void OnEnable()
    {
        base.OnEnable();
        Renew();
    }

    public void Renew()
    {
        // Must come before the list is prepared: rows are filled by index from m_members, so its
        // length and the count have to agree.
        m_members = m_dialog.Members(m_type);
        m_list.Prepare(m_members.Count);
        m_list.ForceUpdate(true);
        m_empty.Active = m_members.Count == 0;
    }
}
