/*
 * Asks whether the player wants to join a guild and follows the answer through GroupController.
 * Accept registers callbacks for the outcome, sends the request and hides the buttons; one
 * callback restores the question, another removes the message. Reject sends its answer and removes
 * the message at once.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>An invitation to a guild that the player can accept or decline. It is removed once the player has joined or declined.</summary>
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
        // A captain whose level is too low gets a dialog instead. Nothing is sent, and the
        // invitation keeps its buttons.
        if (!StaticData.IsUnlocked(Unlock.Bit.GUILDS, (int)Captain.Level))
        {
            FeatureLockedDialog.Create().PrepareGuilds().Show();
            return;
        }
        var (guild, remove) = (m_group, m_removeMessage);
        // When the reply comes, this view may show another invitation already.
        if (GroupController.Instance?.StartGroupAction<GroupMembership>(() => ResetIfUnchanged(guild), msg => msg.info.Group == guild.Repr, () => remove?.Invoke()) != true)
            return;
        // Sent only after StartGroupAction has returned true, so the callbacks are in place before
        // a reply can come.
        GroupController.Join(m_group.Repr);
        Show("GUILD_INVITATION_ACCEPTED", false);
    }

    /// <summary>
    /// If the view has moved on from guild A to guild B, a late callback for A leaves B's text and
    /// buttons alone.
    /// </summary>
    private void ResetIfUnchanged(GroupAddress guild)
    {
        if (m_group == guild)
            ResetState();
    }

    public override void Reject()
    {
        GroupController.Decline(m_group.Repr);
        m_removeMessage?.Invoke();
    }

    public void OpenGuildInfoDialog()
    {
        if (Doors.Exists("guild-info"))
            Doors.Open("guild-info", m_group);
    }
}
