/*
 * Starts a routine on enabling and at each season change, which sets the icon as soon as the
 * player's tier is known and the map is shown.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Shows the badge of the player's league on the button to the season.</summary>
public sealed class SeasonButtonNotification : Behaviour
{
    [Bound] private Image m_icon = null!;
    private Routine? m_refresh;

    protected override void OnEnable()
    {
        this.Listen(Captain.OnSeasonChanged, Refresh);
        Refresh();
    }

    private void Refresh()
    {
        // Ends an earlier wait, so that only one routine runs.
        m_refresh?.Stop();
        m_refresh = StartRoutine(ShowWhenKnown());
    }

    private IEnumerator ShowWhenKnown()
    {
        yield return Wait.Until(() => SeasonController.OwnTier != null && Account.Current.IsMapShown);
        UIUtils.SetSprite(m_icon, SeasonController.OwnTier!.Icon);
    }
}
