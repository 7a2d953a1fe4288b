using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Sails and fights for a captain whom no player controls. Decides a few times a second where to go and whom to attack, and knows only what its side sees.</summary>
public sealed class Bot(Match match, Fighter me, BotSkill skill, Personality personality = Personality.Calm) : IComputerCaptain
{
    /// <summary>Frames between two decisions.</summary>
    private const uint FramesPerDecision = 12;

    /// <summary>Frames for which a mate's call is followed.</summary>
    private const uint CallLasts = 450;

    /// <summary>Distance within which it stays to a mate whom it follows or helps.</summary>
    private const float MateDistance = 5;

    private readonly BotHelm m_helm = new(match, me);
    private readonly BotGunner m_gunner = new(match, me, skill);
    private readonly uint m_decisionOffset = (uint)match.Random.Next((int)FramesPerDecision);
    private Fighter? m_target;
    private uint m_keepTargetUntil;
    private (Emote.Action What, Fighter? Whom, uint Until) m_call;

    public BotSkill Skill { get; } = skill;

    public void Reset()
    {
        m_target = null;
        m_call = default;
        m_helm.Reset();
    }

    /// <summary>Does for a while what a mate has called for.</summary>
    /// <param name="whom">Whom to attack, to follow or to help.</param>
    public void FollowCall(Emote.Action call, Fighter? whom)
    {
        m_call = (call, whom, match.Frame + CallLasts);
        if (call == Emote.Action.ATTACK && whom is { } enemy && enemy.Team != me.Team)
            (m_target, m_keepTargetUntil) = (enemy, m_call.Until);
    }

    public void Step()
    {
        if ((match.Frame + m_decisionOffset) % FramesPerDecision == 0)
            Think();
        m_helm.Step();
        m_gunner.Step(m_target);
    }

    private void Think()
    {
        ChooseTarget();
        var objective = ApplyCall(BotPlan.FromObjectives(match, me));
        m_helm.Decide(m_target, m_gunner.WantedDistance * DistanceFactor, objective);
    }

    /// <summary>Returns the plan changed to what a mate has called for. A bot that carries a flag ignores calls and brings it home.</summary>
    private BotPlan ApplyCall(BotPlan plan) => match.Frame >= m_call.Until || me.CarriedFlag != 0 ? plan : m_call switch
    {
        { What: Emote.Action.FOLLOW or Emote.Action.HELP, Whom: { IsAfloat: true } mate } => new BotPlan(mate.Ship!.State.Position.ToPlane(), MateDistance, 2),
        { What: Emote.Action.CAPTURE } when match.Objectives.Count > 0 => plan with { Weight = Math.Max(plan.Weight, 2) },
        _ => plan,
    };

    private void ChooseTarget()
    {
        if (m_target is { IsAfloat: true } && match.Frame < m_keepTargetUntil && match.Sees(me.Team, m_target))
            return;
        m_target = match.Enemies(me).Where(other => other.IsAfloat && match.Sees(me.Team, other)).MinBy(TargetCost);
        m_keepTargetUntil = match.Frame + 90;
    }

    /// <summary>Factor on the distance at which its guns work best: bold captains go closer, wary ones stay farther away.</summary>
    private float DistanceFactor => personality switch { Personality.Bold => 0.9f, Personality.Wary => 1.1f, _ => 1 };

    /// <summary>How much an enemy's health weighs in the choice of a target: sly captains prefer damaged ships, bold ones hardly care.</summary>
    private float HealthWeight => personality switch { Personality.Sly => 0.6f, Personality.Bold => 0.2f, _ => 0.4f };

    /// <summary>Rates an enemy as a target: the lower, the better. Near and damaged ships and flag carriers cost less, ships behind land more.</summary>
    private float TargetCost(Fighter other)
    {
        var distance = Match.Distance(me, other);
        var (eye, to) = (me.Ship!.State.Position, other.Ship!.State.Position);
        return distance * (1 - HealthWeight + HealthWeight * other.HealthShare)
            + (match.Cover.Hit(eye with { Y = 0.6f }, to with { Y = 0.6f }) == null ? 0 : 6)
            - (other.CarriedFlag != 0 ? 10 : 0)
            + match.Random.NextSingle() * 3;
    }
}
