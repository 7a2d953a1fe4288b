using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.DevTools;

/// <summary>Lets a developer watch the recording of a battle, which is found by its tag or its number, and choose the player to follow.</summary>
public sealed class WatchReplayDialog : Dialog
{
    [Bound] private InputField m_battleTagField = null!;
    [Bound] private InputField m_battleIDField = null!;
    [Bound] private InputField m_playerNameField = null!;

    public static WatchReplayDialog Create() => GetInstance<WatchReplayDialog>(DialogAssets.Require(nameof(WatchReplayDialog)));

    protected override void OnEnable() => m_battleTagField.Text = m_battleIDField.Text = m_playerNameField.Text = "";

    protected override void OnDisable() => Observing.Current.ObservePlayerName = m_playerNameField.Text;

    /// <summary>Clears the number when a tag is typed; <see cref="NumberTyped"/> does the reverse.</summary>
    public void TagTyped(string text)
    {
        if (text.Length > 0)
            m_battleIDField.Text = "";
    }

    public void NumberTyped(string text)
    {
        if (text.Length > 0)
            m_battleTagField.Text = "";
    }

    public void Search()
    {
        var message = new WatchReplay();
        if (m_battleTagField.Text.Length > 0)
            message.battle_tag = m_battleTagField.Text.ToUpperInvariant();
        else if (m_battleIDField.Text.Length > 0)
            message.battle_id = ulong.Parse(m_battleIDField.Text, CultureInfo.InvariantCulture);
        Observing.Current.ObservePlayerName = m_playerNameField.Text;
        RealtimeConnection.Send(message);
    }
}
