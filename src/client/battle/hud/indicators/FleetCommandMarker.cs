/*
 * Prepare stores the time at which the marker ends, and OnUpdate fades and finally destroys it.
 * Another call of Prepare on a living marker gives it the full time again.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows a command over the ship that it is about, for some seconds.</summary>
public sealed class FleetCommandMarker : Behaviour
{
    private const float Seconds = 8;

    [Bound] private FleetCommandIcon m_icon = null!;
    [Bound] private AlphaFader m_alphaFader = null!;
    private double m_time;

    public InstanceController.Player? Source { get; private set; }

    public Emote.Action Action { get; private set; }

    public void Prepare(InstanceController.Player source, Emote.Action action)
    {
        (Source, Action) = (source, action);
        m_icon.Prepare(action);
        m_time = GameTime.Time + Seconds;
    }

    protected override void OnUpdate()
    {
        // The seconds left serve as the opacity: full until the last second, then 0.4 when 0.4
        // seconds remain.
        var left = (float)(m_time - GameTime.Time);
        m_alphaFader.SetAlpha(Math.Clamp(left, 0, 1));
        if (left <= 0)
            Object.Destroy();
    }
}
