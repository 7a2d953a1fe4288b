using Zorth.Engine;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows the guild's pages if the player has a guild, otherwise the guilds to join.</summary>
public sealed class GuildTab : Behaviour
{
    [Bound] private SceneObject m_notInGuildGroup = null!;
    [Bound] private SceneObject m_inGuildGroup = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;

    protected override void OnEnable()
    {
        this.Listen(GroupController.OnGroupJoined, _ => Prepare());
        this.Listen(GroupController.OnGroupLeft, _ => Prepare());
        Prepare();
    }

    protected override void OnUpdate()
    {
        // There is no event if the player has no guild.
        if (m_loadingSpinner.Active && GroupController.Instance is { GuildStateInitialized: true })
            Prepare();
    }

    public void Prepare()
    {
        var (isKnown, isMember) = (GroupController.Instance is { GuildStateInitialized: true }, GroupController.Instance?.GuildInfo != null);
        m_loadingSpinner.Active = !isKnown;
        m_inGuildGroup.Active = isKnown && isMember;
        m_notInGuildGroup.Active = isKnown && !isMember;
    }
}
