using Zorth.Engine;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>The guild's channel with who is there; also the premium one, which has neither.</summary>
public sealed class GuildChatWindow : ChatWindow
{
    [Bound] private SceneObject? m_onlineCountGroup;
    [Bound] private TextLocalizer? m_onlineCount;
    [Bound] private Label? m_guildName;

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(GroupController.OnGroupJoined, OnGroupChanged);
        this.Listen(GroupController.OnGroupLeft, OnGroupChanged);
        UpdateOnlineCount();
        if (m_onlineCountGroup != null)
            ChatController.Instance?.GuildTabSelected();
    }

    private void OnGroupChanged(GroupInfo group) => UpdateOnlineCount();

    public void UpdateOnlineCount()
    {
        if (m_onlineCountGroup == null)
            return;
        var guild = GroupController.Instance?.GuildInfo;
        m_onlineCountGroup.Active = guild != null;
        if (guild == null)
            return;
        m_guildName?.Text = guild.properties.name;
        m_onlineCount?.SetArguments(1, guild.members.Count);
    }

    public void ClearHistory() => ClearMessages();
}
