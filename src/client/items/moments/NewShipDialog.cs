/*
 * Shows a ship's model at once and its name a second later: Create builds the figure with a weapon
 * and sets the name, and Play then reveals the ribbon with a pulse.
 */
using System.Collections;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Presents a ship that the player has just got.</summary>
public sealed class NewShipDialog : MomentDialog
{
    private const float ShipNameStartScale = 2, ShipNameScalingDuration = 0.5f;

    [Bound] private Turntable m_turntable = null!;
    [Bound] private string m_weaponPrefabName = "weapons/Cannon_1";
    [Bound] private SceneObject m_ribbon = null!;
    [Bound] private TextLocalizer m_shipNameID = null!;

    public static NewShipDialog Create(ShipRow row)
    {
        var dialog = GetInstance<NewShipDialog>(DialogAssets.Require(nameof(NewShipDialog)));
        // The dialog must exist first, as the weapon's name is read from a bound field of the
        // instance.
        dialog.m_turntable.Show(ShipFigure.Make(row, dialog.m_weaponPrefabName));
        dialog.m_shipNameID.SetTextAndArguments(row.Name);
        return dialog;
    }

    protected override IEnumerator Play()
    {
        m_ribbon.Active = false;
        AudioPlayerWrapper.PostEvent("ui/achievement/inbattle_medal3");
        yield return new WaitForSecondsResultsScreen(1);
        AudioPlayerWrapper.PostEvent(StarSound(0));
        m_ribbon.Active = true;
        Pulse(m_ribbon.Transform, ShipNameStartScale, ShipNameScalingDuration);
        // As long as the pulse, so that Play doesn't end before the ribbon has reached its size.
        yield return new WaitForSecondsResultsScreen(ShipNameScalingDuration);
    }
}
