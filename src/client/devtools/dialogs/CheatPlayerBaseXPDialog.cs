using System.Globalization;
using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.DevTools;

/// <summary>Sets the captain's experience.</summary>
public sealed class CheatPlayerBaseXPDialog : Dialog
{
    [Bound] private InputField m_inputField = null!;

    public static CheatPlayerBaseXPDialog Create() => GetInstance<CheatPlayerBaseXPDialog>(DialogAssets.Require(nameof(CheatPlayerBaseXPDialog)));

    public void ApplyClicked()
    {
        if (!uint.TryParse(m_inputField.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var xp))
            return;
        RealtimeConnection.Send(new DebugSetBaseXP { base_xp = xp });
        Pop();
    }
}
