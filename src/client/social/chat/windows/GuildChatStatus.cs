using Zorth.Client.Social.Guilds;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Covers the guild's chat until the server has told whether there is a guild.</summary>
public sealed class GuildChatStatus : Behaviour
{
    [Bound] private SceneObject m_content = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;

    protected override void OnEnable() => Prepare();

    protected override void OnUpdate()
    {
        // Nobody tells when there is no guild.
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
