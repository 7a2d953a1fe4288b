using Zorth.Client.Accounts;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>A guild wants the player. The entry stays until the player is in it, or has said no.</summary>
public sealed class GuildInvitationMessage : QuestionMessage
{
    [Bound] private Label m_sender = null!;
    private GroupAddress m_group;
    private Action? m_removeMessage;

    public void Prepare(string guild, GroupAddress group, long timestamp_utc, Action removeMessage)
    {
        (m_sender.Text, m_group, m_removeMessage) = (guild, group, removeMessage);
        Prepare(timestamp_utc);
        ResetState();
    }

    private void ResetState() => Show("GUILD_INVITATION", true);

    public override void Accept()
    {
        if (!StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)Captain.Level))
        {
            FeatureLockedDialog.Create().PrepareGuilds().Show();
            return;
        }
        var (guild, remove) = (m_group, m_removeMessage);
        // The view may show another invitation by the time of the answer: only the message is asked then.
        if (GroupController.Instance?.StartGroupAction<GroupMembership>(() => RestoreIfStill(guild), msg => msg.info.Group == guild.Repr, () => remove?.Invoke()) != true)
            return;
        GroupController.Join(m_group.Repr);
        Show("GUILD_INVITATION_ACCEPTED", false);
    }

    private void RestoreIfStill(GroupAddress guild)
    {
        if (m_group == guild)
            ResetState();
    }

    public override void Reject()
    {
        GroupController.Refuse(m_group.Repr);
        m_removeMessage?.Invoke();
    }

    public void OpenGuildInfoDialog()
    {
        if (Doors.Exists("guild-info"))
            Doors.Open("guild-info", m_group);
    }
}
