using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>Tells tutorials that the player has opened this screen, one frame after it was enabled.</summary>
public sealed class ScreenEntry : Behaviour
{
    [Bound] private TutorialRow.Trigger m_screen;

    protected override void OnEnable() => StartRoutine(Tell());

    private IEnumerator Tell()
    {
        yield return null;
        Account.Current.OnEntered.Invoke(m_screen);
    }
}
