/*
 * Builds two texts side by side on every update, one with labels and one with values. The local
 * function Add is the way to add a row, since it puts one line break into each text and so keeps
 * the columns level. Rows whose source is missing, such as a session without a connection, are
 * left out of both.
 */
using System.Globalization;
using System.Text;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>Shows versions, server, player and device in two columns.</summary>
public sealed class DebugVersionText : Behaviour
{
    /// <summary>
    /// A player with this test among their groups sees REDACTED in place of their number.
    /// </summary>
    private const int AnonymousTest = 12;

    /// <summary>A longer version is cut off: it would wrap, and the columns would no longer match.</summary>
    private const int MaxVersionLength = 30;

    [Bound] private Label m_labels = null!;
    [Bound] private Label m_values = null!;

    /// <summary>
    /// Fills the labels at once, so that they don't show old text until the next update.
    /// </summary>
    protected override void OnEnable() => OnUpdate();

    protected override void OnUpdate()
    {
        var (labels, values) = (new StringBuilder("Client: "), new StringBuilder(Bootstrap.ClientVersion));
        // Takes a FormattableString so that numbers are written in the invariant culture, whatever
        // the device uses.
        void Add(string label, FormattableString value)
        {
            labels.Append('\n').Append(label).Append(": ");
            values.Append('\n').Append(value.ToString(CultureInfo.InvariantCulture));
        }
        if (Bootstrap.ServerVersion.Length > 0)
            Add("Server", $"{Bootstrap.ServerVersion[..Math.Min(Bootstrap.ServerVersion.Length, MaxVersionLength)]}");
        if (InstanceController.Instance.IsAlive())
        {
            // The remainders are shown beside the number: 10 gives %3: 1 and %4: 2.
            var id = PlayedMap.PlayerID;
            if (AppController.Instance?.ABTestGroups.abtest_groups.Any(group => group.test_id == AnonymousTest) == true)
                Add("PlayerID", $"REDACTED");
            else
                Add("PlayerID", $"{id} (%3: {id % 3}, %4: {id % 4})");
        }
        if (RealtimeConnection.Instance is { } line)
            Add("SessionID", $"{line.SessionID}");
        if (InstanceController.Instance?.CurrentPlayerBoat is { } ship)
            Add("BoatID", $"{ship.ObjectId}");
        // An empty id is shown as a space, so the row still has a value.
        Add("ZrDevice ID", $"{(ZorthDeviceID.getZorthDeviceID() is { Length: > 0 } device ? device : " ")}");
        if (ServerEnvironment.Name.Length > 0)
            Add("Server", $"{ServerEnvironment.Name.ToUpperInvariant()}");
        (m_labels.Text, m_values.Text) = (labels.ToString(), values.ToString());
    }
}
