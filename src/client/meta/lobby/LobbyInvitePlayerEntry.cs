using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>A row for a player who can be selected for an invitation to a custom battle.</summary>
public sealed class LobbyInvitePlayerEntry : Behaviour
{
    [Bound] private PlayerLabel m_playerLabel = null!;
    [Bound] private OnlineIndicator m_onlineIndicator = null!;
    [Bound] private Toggle m_toggle = null!;
    private Action<bool, uint>? m_onChange;

    public MemberInfo? MemberInfo { get; private set; }

    public void Prepare(MemberInfo info, Action<bool, uint> onChange, bool isOn)
    {
        // Set before the toggle's value: otherwise its event would concern the player whom the row showed before.
        (MemberInfo, m_onChange) = (info, onChange);
        m_toggle.Value = isOn;
        m_playerLabel.Prepare(info);
        if (m_playerLabel.Portrait is { } portrait)
            ProfilePictures.Show(info.id, portrait);
        m_onlineIndicator.SetOnline(SocialController.Instance?.GetOnlineStatus(info.id));
    }

    public void OnValueChanged(bool value)
    {
        if (MemberInfo is { } member)
            m_onChange?.Invoke(value, member.id);
    }

    public void OnClick()
    {
        if (MemberInfo is { } member)
            People.Show(member.id);
    }
}
