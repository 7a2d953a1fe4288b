/*
 * Sends the entered number to the server as the new base experience and closes the dialog.
 */
using System.Globalization;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.DevTools;

/// <summary>Lets a developer set the captain's experience.</summary>
public sealed class CheatPlayerBaseXPDialog : Dialog
{
    [Bound] private InputField m_inputField = null!;

    public static CheatPlayerBaseXPDialog Create() => GetInstance<CheatPlayerBaseXPDialog>(DialogAssets.Require(nameof(CheatPlayerBaseXPDialog)));

    public void ApplyClicked()
    {
        // NumberStyles.None accepts digits alone, so a sign, a space, an empty field or a value
        // above 4294967295 leaves the dialog open.
        if (!uint.TryParse(m_inputField.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var xp))
            return;
        RealtimeConnection.Send(new DebugSetBaseXP { base_xp = xp });
        Pop();
    }
}
