/*
 * Restarts a routine on enabling and on each piece of guild news, which waits for the map outside
 * the tutorial and then sets the badge.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Engine;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows a badge on the harbour's button to the guild if there is something new.</summary>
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
        // Ends an earlier run that is still waiting, as well as any wait for the free boost it
        // started, so that outdated routines can't switch the badge.
        StopAllRoutines();
        StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        m_notification.Active = false;
        yield return Wait.Until(() => Account.Current is { IsMapShown: true, IsInTutorial: false });
        m_notification.Active = GuildUI.ShowNotification();
        GuildLook.DrawAhead(GroupController.Instance?.GuildInfo?.Group);
        // With the badge already on there is nothing to wait for.
        if (!m_notification.Active)
            GuildUI.WaitForFreeBoost(this, m_notification);
    }
}
