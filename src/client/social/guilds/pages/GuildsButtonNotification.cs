using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Engine;

namespace Zorth.Client.Social.Guilds;

/// <summary>The badge on the guild's door in the harbour.</summary>
public sealed class GuildsButtonNotification : Behaviour
{
    [Bound] private SceneObject m_notification = null!;

    protected override void OnEnable()
    {
        GuildUI.FollowNews(this, Refresh);
        Refresh();
    }

    public void Refresh()
    {
        if (!IsOn)
            return;
        StopAllRoutines();
        StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        m_notification.Active = false;
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false });
        m_notification.Active = GuildUI.ShowNotification();
        GuildLook.Foresee(GroupController.Instance?.GuildInfo?.Group);
        if (!m_notification.Active)
            GuildUI.WaitForFreeBoost(this, m_notification);
    }
}
