using Zorth.Client.Social.Guilds;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Shows a spinner instead of the guild's chat until it is known whether the player has a guild.</summary>
public sealed class GuildChatStatus : Behaviour
{
    [Bound] private SceneObject m_content = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;

    protected override void OnEnable() => Prepare();

    protected override void OnUpdate()
    {
        // There is no event if the player has no guild.
        if (m_loadingSpinner.Active)
            Prepare();
    }

    public void Prepare()
    {
        var isKnown = GroupController.Instance?.GuildStateInitialized == true;
        m_content.Active = isKnown;
        m_loadingSpinner.Active = !isKnown;
    }
}
