/*
 * Checks what shows the player places at sea, and the sounds of hits, against the match as the
 * server runs it. The Read methods compare one moment: arrows on the chart, signs over ships,
 * flags and rings. The Follow methods compare across looks, so they keep state: what the aim
 * promised, which shots are in the air, which target was locked when a button was pressed.
 * FollowShots also notes when the player last gave or took damage, and JudgeSounds holds the
 * sounds gathered by Hear against those times, so it has to run after it.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Match;

namespace Zorth.Journeys;

// What points to places at sea.
public sealed partial class Lookout
{
    /// <summary>World units that a ship sails while a word of her is under way, and some more.</summary>
    private const float Leeway = 2;

    /// <summary>Between the edge of the map and that of the chart.</summary>
    private const float Rim = 3;

    /// <summary>
    /// Own shots still in the air, each with the place where the aim's line ended when it was
    /// fired.
    /// </summary>
    private readonly List<(Shot Shot, Vector3 Promised)> m_shots = [];
    /// <summary>
    /// The end of the aim's line at the last look with manual aiming, or null if that line didn't
    /// end on water.
    /// </summary>
    private Vector3? m_promise;
    private uint m_lastShot;
    private Boat? m_locked;
    private SceneObject? m_pressable;
    /// <summary>
    /// Set by a press on one of the target buttons and used up at the next FollowTarget: the target
    /// locked before the press, and the direction asked for.
    /// </summary>
    private (Boat From, bool ToTheRight)? m_step;
    private readonly List<(string Name, string? Plays)> m_heard = [];
    private (int Done, int Taken) m_harm;
    /// <summary>
    /// The lowest double stands for "not yet", so a sound heard before there was any damage lies
    /// far outside the two seconds that JudgeSounds allows.
    /// </summary>
    private double m_gave = double.MinValue, m_took = double.MinValue;
    private string? m_soundOfGiving, m_soundOfTaking;

    private void ReadChart(SceneObject chart)
    {
        var half = chart.Find("Chart")!.Rect.Width / 2;
        // The chart is square and fits the longer side of the map, with the rim around it. A map
        // with half sides of 60 and 40 reaches to 63, so an arrow halfway from the middle to the
        // chart's edge stands for 31.5 world units.
        var reach = MathF.Max(Match.Map.HalfWidth, Match.Map.HalfHeight) + Rim;
        foreach (var fighter in Match.Fighters)
        {
            var arrow = chart.Children.FirstOrDefault(child => child.Name == fighter.Name);
            if (fighter.IsAfloat && Match.Sees(Me.Team, fighter))
                Compare($"{fighter.Name}'s arrow on the chart", arrow is { Active: true }, true, 2);
            if (arrow is not { Active: true } || !fighter.IsAfloat)
                continue;
            var state = fighter.Ship!.State;
            var seen = arrow.Transform.LocalPosition / half * reach;
            // A ship close to the chart's edge or beyond it isn't measured. With a reach of 63 the
            // comparison ends at 61.
            if (MathF.Max(MathF.Abs(state.Position.X), MathF.Abs(state.Position.Z)) < reach - Leeway)
                CompareNearly($"the way from {fighter.Name} to her arrow on the chart", Vector2.Distance(new(seen.X, seen.Y), new(state.Position.X, state.Position.Z)), 0, Leeway);
            if (fighter != Me)
                Compare($"the colour of {fighter.Name}'s arrow", SideOf(arrow.Require<Image>().Colour), SideOf(fighter.Team));
            // The own arrow shows where the player looks.
            var heading = fighter != Me ? state.Orientation : Camera.Main is { } camera ? MathF.Atan2(camera.Transform.Forward.X, camera.Transform.Forward.Z) : 0;
            // The arrow points up when unturned, so its turned tip gives an angle clockwise from
            // up, the same measure as a ship's heading from Z towards X. The difference is wrapped
            // before it becomes degrees, or 359 against 1 would look like 358 off.
            var tip = Vector3.Transform(Vector3.UnitY, arrow.Transform.LocalRotation);
            CompareNearly($"the heading of {fighter.Name}'s arrow, off by degrees,", Math.Abs(Maths.WrapAngle(MathF.Atan2(tip.X, tip.Y) - heading)) * 180 / MathF.PI, 0, 25);
        }
    }

    /// <summary>Names over ships, and arrows to those out of the picture.</summary>
    private void ReadSigns()
    {
        if (PlayerIndicators.Instance is not { } signs || Camera.Main is not { } camera)
            return;
        foreach (var sign in signs.Object.Children)
        {
            // A wreck's sign fades while her captain has the next ship.
            if (!sign.Active || !m_fighters.TryGetValue(sign.Name, out var fighter) || !fighter.IsAfloat || sign.Get<PlayerIndicator>()?.Boat.ObjectId != fighter.Ship!.Id)
                continue;
            var place = fighter.Ship.State.Position;
            var bar = sign.Find("Group/Health/Now")!.Require<Image>();
            Compare($"the colour over {sign.Name}", SideOf(bar.Colour), SideOf(fighter.Team));
            // Between 0 and 1 both ways is inside the picture, and Z above 0 is in front of the
            // camera. Without the last, a ship behind the player could pass as visible.
            if (sign.Find("Group") is { Active: true } group && camera.WorldToViewport(place) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 })
            {
                if (group.ActiveInScene && IsInPlainView(camera.Transform.Position, place))
                    CompareNearly($"the sign of {sign.Name} in plain view, dimmed", group.Get<ControlGroup>()?.Opacity ?? 1, 1, 0.1, 2);
                CompareNearly($"the health over {sign.Name}", bar.Fill, fighter.HealthShare, 0.06, Glides);
                // Pixels divided by the pixels that a unit takes up at that distance give world
                // units, so near and far ships have the same tolerance of 3. The height is left
                // out, since the name hangs above the ship.
                CompareNearly($"the way from {sign.Name} to her name", (group.Transform.Position.X - camera.WorldToScreen(place).X) / camera.PixelsPerUnit(place), 0, 1.5 * Leeway);
            }
            if (sign.Find("Arrow") is not { Active: true } arrow)
                continue;
            var way = place - Me.Ship!.State.Position;
            var aside = Vector3.Dot(Vector3.Normalize(way), camera.Transform.Right);
            // Almost straight ahead or behind, left and right turn over at a small movement, so
            // the side is judged from about 37 degrees off that line.
            if (MathF.Abs(aside) > 0.6f)
                Compare($"the arrow to {sign.Name}", Vector3.Transform(Vector3.UnitY, arrow.Find("Pointer")!.Transform.LocalRotation).X > 0 ? "right" : "left", aside > 0 ? "right" : "left");
        }
    }

    /// <summary>No coast lies between.</summary>
    private bool IsInPlainView(Vector3 from, Vector3 to)
    {
        // Solves from + s × way = start + t × edge on the plane, without heights; both s and t
        // within 0 to 1 mean that the edge cuts the line of sight. From (0, 0) to (10, 0), an edge
        // from (5, -1) to (5, 1) gives a sine of 20 and 0.5 for both, so it hides the ship.
        // Parallel edges have a sine of 0 and are passed over, which also avoids the division.
        var (a, way) = (new PlaneVector(from.X, from.Z), new PlaneVector(to.X - from.X, to.Z - from.Z));
        static float Cross(PlaneVector u, PlaneVector v) => u.x * v.y - u.y * v.x;
        foreach (var edge in m_battle!.Simulation.Collider!.Data.Edges)
        {
            var (across, along) = (edge.Start - a, edge.Vector);
            var sine = Cross(way, along);
            if (sine != 0 && Cross(across, along) / sine is >= 0 and <= 1 && Cross(across, way) / sine is >= 0 and <= 1)
                return false;
        }
        return true;
    }

    private void ReadFlagsAndRings(SceneObject hud)
    {
        if (Match.Objectives.OfType<FlagGame>().FirstOrDefault() is { } game)
        {
            foreach (var flag in Scenes.FindAll<Flag>())
            {
                var side = SideOf(flag.Object.GetInChildren<LineRenderer>(true)!.Colours[0].Colour)!;
                var at = flag.Transform.Position;
                // The teams are 1 and 2, so 3 minus one of them is the other. The flag's colour
                // chooses which team's flag position it is held against.
                CompareNearly($"the way from {side} flag to where it is seen", (game.FlagPosition(side == SideOf(Me.Team) ? Me.Team : 3 - Me.Team) - new PlaneVector(at.X, at.Z)).magnitude, 0, 3, 2);
            }
            foreach (var home in Scenes.FindAll<TeamBase>())
            {
                var isOwn = (game.BasePosition(Me.Team) - new PlaneVector(home.Transform.Position.X, home.Transform.Position.Z)).magnitude < 1;
                Compare("the colour of a home", SideOf(home.Object.GetInChildren<LineRenderer>(true)!.Colours[0].Colour), SideOf(isOwn ? Me.Team : 3 - Me.Team));
            }
        }
        if (Match.Objectives.OfType<CapturePoints>().FirstOrDefault() is not { } rings)
            return;
        if (rings.DecidesWinner)
        {
            foreach (var area in rings.Rings)
            {
                bool IsIn(Vector3 place) => Vector2.Distance(area.Place, new Vector2(place.X, place.Z)) <= area.Radius;
                // Counts just the teams with a ship in the ring that the player's side can see,
                // since the client can't colour a ring for a hidden one. One such team gives its
                // colour; none or both give no side's colour.
                var sides = Match.Fighters.Where(fighter => fighter.IsAfloat && IsIn(fighter.Ship!.State.Position) && Match.Sees(Me.Team, fighter)).Select(fighter => fighter.Team).Distinct().ToList();
                var ring = Scenes.FindAll<WaterCircle>().First(ring => ring.Object.Name == "Ring" && IsIn(ring.Transform.Position));
                Compare($"the colour of the ring at {area.Place}", SideOf(ring.Require<LineRenderer>().Colours[0].Colour), sides.Count == 1 ? SideOf(sides[0]) : null, 2);
            }
            return;
        }
        // With both teams below one point, or both at one or more, there is no single holder to
        // judge the colours by.
        if ((rings.Points(1) >= 1) == (rings.Points(2) >= 1))
            return;
        var holder = rings.Points(1) >= 1 ? 1u : 2;
        foreach (var ring in Scenes.FindAll<WaterCircle>())
        {
            if (ring.Object.Name == "Ring")
                Compare("the ring's colour", SideOf(ring.Require<LineRenderer>().Colours[0].Colour), SideOf(holder), 2);
        }
        if (hud.Find("Capture/Ring") is not { ActiveInScene: true } shown)
            return;
        Compare("the colour of the captured share", SideOf(shown.Find("Fill")!.Require<Image>().Colour), SideOf(holder), 2);
        CompareNearly("the captured share", Number(shown.Find("Value")!) ?? -1, 100 * rings.Points(holder) / Match.Rules.CaptureThreshold(), 4, 2);
    }

    /// <summary>Where the line in the air ends when the trigger is let go, there the shell comes down.</summary>
    private void FollowShots()
    {
        var aiming = Aiming.Instance;
        foreach (var shot in Match.Shots)
        {
            // Ids must rise in the order of Match.Shots, for one lower than the last seen counts
            // as known.
            if (shot.Id <= m_lastShot)
                continue;
            m_lastShot = shot.Id;
            if (shot.Owner == Me && shot.Skill.Count == 1 && m_promise is { } promise)
                m_shots.Add((shot, promise));
        }
        // A line that ends on a rock or a ship promises nothing.
        if (aiming is { ManualAimingActive: true })
            m_promise = aiming.TrajectoryCollisionType == Projectile.CollisionType.WATER ? aiming.TrajectoryHitPosition : null;
        // Backwards, so that removing a shot doesn't shift those still to be visited.
        for (var i = m_shots.Count - 1; i >= 0; i--)
        {
            var (shot, promised) = m_shots[i];
            if (!shot.IsOver)
                continue;
            m_shots.RemoveAt(i);
            var way = shot.PositionAt(shot.Frame) - promised;
            // A shell that did damage was stopped by what it hit, so its end says nothing about
            // the promised place.
            if (!shot.HasDoneDamage)
                Compare("a shell", way.Length() < Leeway ? "where it comes down" : $"a place {way.Length():0.0} off", "where it comes down", -1);
        }
        if (Me.DamageDone > m_harm.Done)
            m_gave = Now;
        if (Me.DamageTaken > m_harm.Taken)
            m_took = Now;
        m_harm = (Me.DamageDone, Me.DamageTaken);
    }

    /// <summary>A press on "next target" goes the way that it points.</summary>
    private void FollowTarget(SceneObject hud)
    {
        var locked = Aiming.Instance?.GetTargeting()?.CurrentTarget;
        if (m_step is { } step && locked != null && locked != step.From && Camera.Main != null)
        {
            float Bearing(Fighter other)
            {
                var way = other.Ship!.State.Position - Me.Ship!.State.Position;
                return MathF.Atan2(way.X, way.Z);
            }

            var from = Bearing(Match.Fighters.First(fighter => fighter.Id == step.From.Player.ID));
            // The turn from the old target in the direction pressed, from 0 up to a full circle.
            // From a bearing of 10 degrees to one of 350 it is 20 to the left and 340 to the
            // right, so the smallest turn is the next target.
            float Turn(Fighter other) => (MathF.Tau + (step.ToTheRight ? 1 : -1) * (Bearing(other) - from)) % MathF.Tau;
            var others = Match.Enemies(Me).Where(other => other.IsAfloat && other.Id != step.From.Player.ID && Match.Sees(Me.Team, other)).ToList();
            var next = others.MinBy(Turn);
            var seen = Match.Fighters.First(fighter => fighter.Id == locked.Player.ID);
            // Targets within 0.15 radians, some 9 degrees, of the nearest turn pass as well, since
            // ships that lie almost in line may change places between the press and this look.
            if (next != null)
                Compare($"the next target to the {(step.ToTheRight ? "right" : "left")}", Turn(seen) - Turn(next) < 0.15f ? next.Name : seen.Name, next.Name, -1);
        }
        // Dropped even if the lock hasn't moved, so a later change of target isn't blamed on this
        // press.
        m_step = null;
        m_locked = locked;
        var buttons = hud.Find("Controls/Steering/TargetPlace/Target");
        // Handlers are added once for each set of buttons; without this check every look would add
        // another pair. They read m_locked when pressed, which still holds the target of the last
        // look.
        if (buttons == m_pressable || buttons == null)
            return;
        m_pressable = buttons;
        foreach (var (name, toTheRight) in ((string, bool)[])[("Before", false), ("Next", true)])
            buttons.Find(name)!.Require<Button>().Clicked.Add(() => m_step = m_locked is { } now ? (now, toTheRight) : null);
    }

    private void Hear(string name, SoundAction action, SceneObject? owner, string? plays)
    {
        // The "or" belongs to the pattern, so both names count just when they are played. Judging
        // waits for the next look, when the damage has been noted too.
        if (action == SoundAction.Play && name is "enemyHit" or "playerHit")
            m_heard.Add((name, plays));
    }

    /// <summary>One hears whether one has hit or was hit.</summary>
    private void JudgeSounds()
    {
        foreach (var (name, plays) in m_heard)
        {
            var isGiven = name == "enemyHit";
            if (isGiven)
                m_soundOfGiving = plays;
            else
                m_soundOfTaking = plays;
            Compare($"the sound of a hit {(isGiven ? "given" : "taken")}", Now - (isGiven ? m_gave : m_took) < 2, true, -1);
            // Remembers the last sound of either kind, so the player can tell hits given from hits
            // taken. Until both have been heard there is nothing to compare.
            Compare("one sound for hits given and taken", m_soundOfGiving != null && m_soundOfGiving == m_soundOfTaking, false, -1);
        }
        m_heard.Clear();
    }
}
