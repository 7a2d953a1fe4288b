using System.Collections;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows developers the speed and the top speed of the player's ship.</summary>
public sealed class Speedometer : Behaviour
{
    private const string Preference = "debug.show_speedometer";

    /// <summary>Whether a battle starts with the display if it was on in the last one. Otherwise it is always off at first.</summary>
    public static bool IsWanted;

    private static readonly char[] s_buffer = ['0', '0', '.', '0', '0'];

    [Bound] private Label m_label = null!;

    protected override void OnStart()
    {
        var on = IsWanted && !PlayedMap.PlayerIsObserver && ZorthPrefs.GetBool(Preference, false);
        Enable(on);
        DebugMenu.AddToggle(this, "Speedometer", on, Choose);
    }

    protected override void OnDestroy() => DebugMenu.Remove(this);

    private void Choose(bool on)
    {
        Enable(on);
        ZorthPrefs.SetBool(Preference, on);
    }

    public void Enable(bool on)
    {
        m_label.Object.Active = on;
        if (on)
            StartRoutine(Measure());
        else
            StopAllRoutines();
    }

    private IEnumerator Measure()
    {
        while (true)
        {
            if (InstanceController.Instance?.CurrentPlayerBoat is { } boat)
                m_label.Text = FloatToStringTwoDecimals(boat.Predicted.Velocity.ToPlane().magnitude) + " / " + FloatToStringTwoDecimals(boat.Stats.Speed);
            yield return Wait.Seconds(0.05);
        }
    }

    /// <summary>Formats a number with two decimals, which are cut off and not rounded. The result is 99.99 at most.</summary>
    public static string FloatToStringTwoDecimals(float value)
    {
        if (value >= 100)
            return "99.99";
        static char Digit(float number) => (char)('0' + (int)number % 10);
        s_buffer[0] = Digit(value * 0.1f);
        s_buffer[1] = Digit(value);
        s_buffer[3] = Digit((value - (int)value) * 10);
        s_buffer[4] = Digit((value * 10 - (int)(value * 10)) * 10);
        return value < 10 ? new string(s_buffer, 1, 4) : new string(s_buffer);
    }
}
