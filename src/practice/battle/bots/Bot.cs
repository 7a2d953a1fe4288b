using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Sails and fights for a captain of the computer: decides a few times a second where to go and whom to attack, by what its side sees and no more.</summary>
public sealed class Bot(Match match, Fighter me, BotSkill skill, Personality personality = Personality.Calm) : IComputerCaptain
{
    private const uint ThinkEvery = 12;

    /// <summary>Frames for which a mate's call counts.</summary>
    private const uint CallLasts = 450;

    /// <summary>How near it stays to a mate whom it follows or helps.</summary>
    private const float MateDistance = 5;

    private readonly BotHelm m_helm = new(match, me);
    private readonly BotGunner m_gunner = new(match, me, skill);
    private readonly uint m_offset = (uint)match.Random.Next((int)ThinkEvery);
    private Fighter? m_target;
    private uint m_keepUntil;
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
            (m_target, m_keepUntil) = (enemy, m_call.Until);
    }

    public void Step()
    {
        if ((match.Frame + m_offset) % ThinkEvery == 0)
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

    /// <summary>Changes the plan to what a mate has called for. Who carries a flag brings it home all the same.</summary>
    private BotPlan ApplyCall(BotPlan plan) => match.Frame >= m_call.Until || me.CarriedFlag != 0 ? plan : m_call switch
    {
        { What: Emote.Action.FOLLOW or Emote.Action.HELP, Whom: { IsAfloat: true } mate } => new BotPlan(mate.Ship!.State.Position.ToPlane(), MateDistance, 2),
        { What: Emote.Action.CAPTURE } when match.Objectives.Count > 0 => plan with { Weight = Math.Max(plan.Weight, 2) },
        _ => plan,
    };

    private void ChooseTarget()
    {
        if (m_target is { IsAfloat: true } && match.Frame < m_keepUntil && match.Sees(me.Team, m_target))
            return;
        m_target = match.Enemies(me).Where(other => other.IsAfloat && match.Sees(me.Team, other)).MinBy(TargetCost);
        m_keepUntil = match.Frame + 90;
    }

    /// <summary>Factor on the distance that its guns ask for: the bold go in closer, the wary keep away.</summary>
    private float DistanceFactor => personality switch { Personality.Bold => 0.9f, Personality.Wary => 1.1f, _ => 1 };

    /// <summary>How much an enemy's health weighs in the choice of a target: the sly like them nearly sunk, the bold don't care.</summary>
    private float HealthWeight => personality switch { Personality.Sly => 0.6f, Personality.Bold => 0.2f, _ => 0.4f };

    /// <summary>Rates an enemy as a target, the best lowest: the near, the weak and the flag bearer first; behind a rock last.</summary>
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
