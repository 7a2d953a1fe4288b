using Zorth.Client.Battle.Combat;
using Zorth.Client.Ui;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the time that is left in the current phase of the match. It stops when the battle has ended.</summary>
public sealed class ArenaClock : Behaviour
{
    [Bound] private Label m_text = null!;
    private int m_prevTimeRemaining;

    protected override void OnUpdate()
    {
        if (ArenaController.Instance is not { IsPostBattleState: false } arena)
            return;
        var seconds = (int)MathF.Ceiling(arena.TimeRemaining);
        if (seconds == m_prevTimeRemaining)
            return;
        var overtime = arena.ArenaState == Phase.OVERTIME;
        m_text.Text = Format(seconds, overtime);
        m_text.Colour = overtime ? ZorthColors.orange : Colour.White;
        m_prevTimeRemaining = seconds;
    }

    public static string Format(int seconds, bool overtime) => $"{(overtime ? "+" : "")}{seconds / 60}:{Math.Abs(seconds % 60):00}";
}
