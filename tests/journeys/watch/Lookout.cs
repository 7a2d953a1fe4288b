/*
 * Watches a battle from both ends and compares what the client's display tells the player with the
 * match on the server. Look first makes sure that a fight is on and shown; otherwise it lets go of
 * the battle and of what was gathered in it. In a fight the Follow methods and JudgeSounds run at
 * each look, because they need the change from one look to the next, while the Read methods run at
 * most once in BetweenLooks. They share m_battle, and m_fighters must be filled before cards and
 * signs are read, since both find their fighter by name.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Match;

namespace Zorth.Journeys;

/// <summary>Looks out in battles: what steers the player against the sea as the server has it.</summary>
public sealed partial class Lookout : Observer
{
    private const double BetweenLooks = 0.25;

    /// <summary>Seconds in which a bar glides to its new length.</summary>
    private const double Glides = 3;

    private readonly Dictionary<string, Fighter> m_fighters = [];
    private MatchMap? m_battle;
    private double m_next;

    /// <summary>
    /// The event belongs to the type and outlives this observer, so Dispose has to take the handler
    /// off again, or sounds would go on being gathered here.
    /// </summary>
    public Lookout(Journey journey) : base(journey) => SoundEvents.Posted += Hear;

    public override void Dispose()
    {
        SoundEvents.Posted -= Hear;
        base.Dispose();
    }

    /// <summary>
    /// Holds just while m_battle is set, as do Me and all that build on them; Look sets it and
    /// checks it before it calls anything that uses them.
    /// </summary>
    private Match Match => m_battle!.Match;

    private Fighter Me => m_battle!.Player;

    protected override void Look()
    {
        // The player fights, and sees it.
        m_battle = Journey.Server.Realtime.Sessions.FirstOrDefault()?.Map as MatchMap;
        if (m_battle is not { Match.IsFighting: true } || CombatHUD.Instance is not { IsOn: true } hud || ArenaController.Instance is not { IsBattleState: true }
            || PlayedMap.PlayerIsObserver || Journey is not { IsLineOpen: true, IsClientDeceived: false })
        {
            m_battle = null;
            m_heard.Clear();
            m_shots.Clear();
            // A battle that is over is held by nobody.
            (m_locked, m_pressable, m_step, m_view) = (null, null, null, null);
            LookAway();
            return;
        }
        // Damage is noted before the sounds are judged, so a hit and its sound in the same look
        // belong together.
        FollowShots();
        JudgeSounds();
        FollowTarget(hud.Object);
        FollowMoves();
        if (Now < m_next)
            return;
        m_next = Now + BetweenLooks;
        m_fighters.Clear();
        foreach (var fighter in Match.Fighters)
        {
            m_fighters[fighter.Name] = fighter;
            Compare($"{fighter.Name}'s health above whole", Math.Max(fighter.Health - fighter.MaxHealth, 0), 0);
        }
        ReadClockAndScore(hud.Object);
        ReadCards(hud.Object);
        ReadOwnHealth(hud.Object);
        ReadButtons(hud.Object);
        ReadChart(hud.Object.Find("Map")!);
        ReadSigns();
        ReadFlagsAndRings(hud.Object);
    }

    /// <summary>The digits of a text as one number, whatever stands between them.</summary>
    private static int? Number(SceneObject text)
    {
        // Stays null if there is no digit, which callers take as different from 0. Digits inside
        // angle brackets are passed over: "<size=20>1 250</size>" gives 1250. A minus sign is lost
        // like any other mark.
        int? number = null;
        var isMarkup = false;
        foreach (var letter in text.Require<Label>().Text)
        {
            isMarkup = letter == '<' || isMarkup && letter != '>';
            if (!isMarkup && char.IsAsciiDigit(letter))
                number = (number ?? 0) * 10 + letter - '0';
        }
        return number;
    }

    /// <summary>Whose a colour is: cold ones are the own side's, warm ones the other's.</summary>
    private string? SideOf(Colour colour) => colour.R > 1.4f * colour.G ? "the enemy's" : colour.G > 1.2f * colour.R ? "the own side's" : null;

    private string SideOf(uint team) => team == Me.Team ? "the own side's" : "the enemy's";

    private void ReadClockAndScore(SceneObject hud)
    {
        var clock = hud.Find("Top/Clock/Time")!.Require<Label>().Text.TrimStart('+', '-').Split(':');
        // The match counts 30 frames a second, so 2,700 frames left must read about 1:30. A phase
        // with 100,000 frames or more to go, some 55 minutes, isn't compared.
        if (Match.PhaseEnd - Match.Frame < 100_000 && clock.Length == 2)
            CompareNearly("the clock", int.Parse(clock[0]) * 60 + int.Parse(clock[1]), (Match.PhaseEnd - Match.Frame) / 30.0, 2);
        if (Match.IsFreeForAll)
            return;
        foreach (var (isOwn, place) in ((bool, string)[])[(true, "Own"), (false, "Other")])
        {
            var team = isOwn ? Me.Team : 3 - Me.Team;
            var side = SideOf(team);
            if (hud.Find($"Top/Clock/{place}Kills") is { ActiveInScene: true } kills)
            {
                // The own number stands left of the clock.
                Compare($"the place of {side} score", kills.Transform.Position.X < hud.Find("Top/Clock")!.Transform.Position.X, isOwn);
                var sunk = Match.Fighters.Where(fighter => fighter.Team != team).Sum(fighter => fighter.Deaths);
                // Where the match keeps no score for the team, it is the number of ships that the
                // others have lost.
                Compare($"{side} score", Number(kills.Find("Value")!), (int)(Match.Score(team) ?? (uint)sunk));
            }
            if (hud.Find($"Top/Clock/{place}Points") is { ActiveInScene: true } points && points.Find("Value") is { Active: true } value
                && Match.Objectives.OfType<CapturePoints>().FirstOrDefault() is { } rings)
                CompareNearly($"{side} share of the points", Number(value) ?? -1, 100 * rings.Points(team) / Match.Rules.CaptureThreshold(), 3);
        }
    }

    private void ReadCards(SceneObject hud)
    {
        foreach (var side in (string[])["Own", "Other"])
        {
            foreach (var card in hud.Find($"Top/{side}/Ships")!.Children)
            {
                if (!m_fighters.TryGetValue(card.Name, out var fighter) || !card.ActiveInScene)
                    continue;
                Compare($"the side of {card.Name}'s card", side == "Own", fighter.Team == Me.Team);
                if (fighter.IsAfloat)
                    CompareNearly($"the health on {card.Name}'s card", card.Find("Card/Health/Now")!.Require<Image>().Fill, fighter.HealthShare, 0.06, Glides);
                // The mark is for those who are out for good: where ships come back, a sunk one
                // must not carry it.
                Compare($"the sunk mark on {card.Name}'s card", card.Find("Card/Sunk")!.Active, !fighter.IsAfloat && !Match.Rules.Respawns());
            }
        }
    }

    private void ReadOwnHealth(SceneObject hud)
    {
        if (!Me.IsAfloat || hud.Find("Health") is not { ActiveInScene: true } health)
            return;
        var text = health.Find("Bar/Value")!.Require<Label>().Text;
        // The text has to be exact at once, while the bar below may lag behind as it glides.
        Compare("the own health", text, $"{StringUtils.ToStringWithThousandSeparators(Me.Health)} / {StringUtils.ToStringWithThousandSeparators(Me.MaxHealth)}");
        CompareNearly("the own health's bar", health.Find("Bar/Now")!.Require<Image>().Fill, Me.HealthShare, 0.06, Glides);
    }

    private void ReadButtons(SceneObject hud)
    {
        if (!Me.IsAfloat || hud.Find("Controls/Skills") is not { ActiveInScene: true } bar)
            return;
        foreach (var child in bar.Children)
        {
            // Button and skill are matched by index and not by their place in the bar. Skills that
            // reload on release are left out.
            if (child.Get<SkillIcon>()?.Skill.Dynamic is not { } told || Array.Find(Me.Skills, skill => skill.Index == told.index) is not { Row.ReloadOnRelease: not true } skill)
                continue;
            var left = Match.Frame < skill.ReadyAt ? (skill.ReadyAt - Match.Frame) / 30.0 : 0;
            // A clip counts as full again while it reloads, so a wait with a clip partly used is
            // just the gap between two shots. With 2 of 3 left and 30 frames to wait, the button
            // must show no seconds but 2 shots; with 3 of 3 and 150 frames it must show about 5
            // seconds.
            var isReloading = left > 0 && (skill.ClipSize == null || skill.ClipLeft == skill.ClipSize);
            CompareNearly($"the pause on the button of {skill.Row.ID}", Number(child.Find("Seconds")!) ?? 0, isReloading ? left : 0, 1.2);
            if (skill.ClipSize != null && !isReloading)
                Compare($"the shots left of {skill.Row.ID}", child.Find("Ammo/Shots")!.Require<Pips>().Filled, (int)skill.ClipLeft);
        }
    }
}
