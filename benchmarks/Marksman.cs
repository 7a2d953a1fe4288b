using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Benchmarks;

/// <summary>
/// Aims by hand: moves the mouse as a hand does, seeks ahead of the bow until the line is green, and rests. The finger lets go a moment later,
/// whatever the line shows by then.
/// </summary>
internal sealed class Marksman(Match match, Fighter me, Action<int, int> move, Random dice)
{
    /// <summary>Seconds from something on the screen to the hand, and of its first leap.</summary>
    private const float Reaction = 0.18f, Leap = 0.2f;

    /// <summary>Seconds between green and letting go.</summary>
    public const float Quick = 0.15f, Slow = 0.25f;

    /// <summary>Pixels a second while the hand seeks.</summary>
    private const float Seeks = 160;

    private const float GivesUp = 4, Tremble = 1.5f;

    /// <param name="Share">Of the gun's range.</param>
    public readonly record struct Fired(string Gun, float Share, Shot Shot);

    private double m_since, m_next, m_letsGo;
    private Vector2 m_mouse, m_moved;
    private float m_leap, m_way;
    private bool m_aims, m_hasLeapt;
    private (uint Before, string Gun, float Share)? m_fired;

    /// <summary>What was let go after green.</summary>
    public List<Fired> Shots { get; } = [];

    /// <summary>How often the line was still green then.</summary>
    public int Lasted { get; private set; }

    /// <summary>A step of a shot is done: held, moved, green, let go.</summary>
    public event Action<string>? Did;

    private static float Across(Vector3 place) => SimpleCamera.Instance!.Camera!.WorldToViewport(place).X * Device.ScreenWidth;

    public void Step()
    {
        Remember();
        if (Aiming.Instance is not { Enabled: true } aiming || aiming.GetSelectedSkill() is not { } gun
            || InstanceController.Instance?.CurrentPlayerBoat is not { Dead: false } ship || ArenaController.Instance is not { IsBattleState: true })
            return;
        var now = GameTime.Time;
        var share = (Boat target) => Vector3.Distance(target.Transform.Position, ship.Transform.Position) / gun.Dynamic.max_range;
        if (!m_aims)
        {
            if (now > m_next && gun.TotalCooldown() == 0 && aiming.GetTargeting().OfferedTarget is { } offered && share(offered) is > 0.5f and < 1)
                Begin(offered, now);
        }
        else if (aiming.GetTargeting().CurrentTarget is not { } target || now - m_since > GivesUp)
        {
            Input.TellKey(Key.Escape, true);
            Input.TellKey(Key.Escape, false);
            LetGo(now);
        }
        else if (m_letsGo == 0)
        {
            Move((float)(now - m_since) - Reaction, now, aiming.TrajectoryCanHit);
        }
        else if (now > m_letsGo)
        {
            Did?.Invoke("let go");
            Lasted += aiming.TrajectoryCanHit ? 1 : 0;
            m_fired = (match.Shots.Count == 0 ? 0 : match.Shots[^1].Id, gun.Static.ID, share(target));
            LetGo(now);
        }
    }

    /// <summary>A first guess: some of her length ahead.</summary>
    private void Begin(Boat target, double now)
    {
        m_moved = Vector2.Zero;
        m_leap = (Across(target.Transform.Position + target.Transform.Forward * target.HitBox.Extents.Z) - Across(target.Transform.Position)) * (0.4f + 1.2f * dice.NextSingle());
        (m_aims, m_since, m_letsGo, m_mouse, m_way) = (true, now, 0, Vector2.Zero, 0);
        Input.TellKey(Key.Space, true);
    }

    private void LetGo(double now)
    {
        (m_aims, m_next) = (false, now + 0.4);
        Input.TellKey(Key.Space, false);
    }

    /// <summary>The guess, then further ahead for a second, then back past where it began.</summary>
    private void Move(float seconds, double now, bool isGreen)
    {
        if (seconds < 0)
            return;
        if (m_way == 0)
            Did?.Invoke("held");
        var (leap, seek) = (Math.Clamp(seconds / Leap, 0, 1), MathF.Max(seconds - Leap, 0));
        var way = m_leap * leap * leap * (3 - 2 * leap) + MathF.Sign(m_leap) * Seeks * (seek < 1 ? seek : 2 - seek);
        m_mouse += new Vector2(way - m_way, (dice.NextSingle() - 0.5f) * Tremble);
        if (seconds >= Leap && !m_hasLeapt)
            Did?.Invoke("moved");
        (m_way, m_hasLeapt) = (way, seconds >= Leap);
        var step = Vector2.Round(m_mouse - m_moved);
        m_moved += step;
        move((int)step.X, (int)step.Y);
        if (seconds < Leap || !isGreen)
            return;
        Did?.Invoke("green");
        m_letsGo = now + Quick + (Slow - Quick) * dice.NextSingle();
    }

    /// <summary>Finds the shot that came of what was let go.</summary>
    private void Remember()
    {
        if (m_fired is not { } fired || match.Shots.FirstOrDefault(shot => shot.Owner == me && shot.Id > fired.Before) is not { } shot)
            return;
        Shots.Add(new Fired(fired.Gun, fired.Share, shot));
        m_fired = null;
    }
}
