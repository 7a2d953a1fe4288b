using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>Shows the next feature or ship that the player will unlock. A click scrolls to its level.</summary>
public sealed class CaptainNextUnlock : Behaviour
{
    [Bound] private CaptainJourneyView m_journey = null!;
    [Bound] private TextLocalizer m_level = null!;
    [Bound] private CaptainLevelUpReward m_unlock = null!;
    private int m_unlockLevel;

    protected override void OnEnable()
    {
        if (CaptainUnlocks.NextLevel(Captain.Level) is not { } level)
        {
            Object.Active = false;
            return;
        }
        m_unlockLevel = level;
        m_level.SetArguments(level);
        m_unlock.Prepare(CaptainUnlocks.Of(level)[0]);
    }

    public void Clicked() => m_journey.ScrollTo(m_unlockLevel);
}
