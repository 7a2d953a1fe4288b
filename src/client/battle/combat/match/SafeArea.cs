using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>The shrinking safe circle of a free-for-all battle. Outside it there is a storm that damages ships.</summary>
public sealed class SafeArea : SingletonBehaviour<SafeArea>
{
    /// <summary>Pieces of the line that shows its edge.</summary>
    private const int EdgeSegments = 120;

    /// <summary>The circle's graphics, which have a radius of 1 at a scale of 1.</summary>
    [Bound] private SceneObject? m_graphics;
    private Proto.SafeArea? m_currentSafeArea, m_nextSafeArea;
    private float m_secondsToSteering;

    public float Radius { get; private set; }

    public Vector2 Middle => new(Transform.Position.X, Transform.Position.Z);

    /// <summary>The next circle; null until the server has announced it.</summary>
    public (Vector2 Middle, float Radius)? Next => m_nextSafeArea is { } next ? (PlaceOf(next.origin) ?? Middle, next.radius) : null;

    private static Vector2? PlaceOf(Proto.Vector2? origin) => origin == null ? null : new Vector2(origin.x, origin.y);

    public bool IsOutside(Vector3 place) => Radius > 0 && Vector2.Distance(Middle, new Vector2(place.X, place.Z)) > Radius;

    /// <summary>Whether a loss of health comes from the storm: only that damage has no source.</summary>
    public static bool IsStormDamage(InstanceController.HealthChangeParams change) =>
        change is { amount: < 0, hasSource: false } && Instance?.IsOutside(change.boat.Transform.Position) == true;

    protected override void OnStart()
    {
        if (PlayedMap.ArenaRules.MatchType() == Data.MatchType.Type.FFA)
            return;
        Object.Active = false;
        Destroy();
    }

    protected override void OnEnable() => this.Listen<Proto.SafeArea>(OnSafeArea);

    protected override void OnDisable() => Storm.Reset();

    private void OnSafeArea(Proto.SafeArea message)
    {
        if (message.is_next)
        {
            m_nextSafeArea = message;
            return;
        }
        (m_currentSafeArea, m_nextSafeArea) = (message, null);
        SafeZoneUI.Instance?.SetActive(false);
        Set(message.radius, message.origin);
    }

    private void Set(float radius, Proto.Vector2? origin)
    {
        Radius = radius;
        if (PlaceOf(origin) is { } place)
            Transform.Position = new Vector3(place.X, 0, place.Y);
        if (m_graphics == null)
            return;
        m_graphics.Transform.LocalScale = new Vector3(radius, m_graphics.Transform.LocalScale.Y, radius);
        if (radius <= 0.01f)
            m_graphics.Active = false;
    }

    /// <summary>Draws the circle's edge on the waves.</summary>
    private void DrawEdge()
    {
        if (m_graphics is not { Active: true } || m_graphics.Get<LineRenderer>() is not { } line || SubdivisionWater.Instance is not { } water)
            return;
        line.Points.Clear();
        for (var i = 0; i <= EdgeSegments && Radius > 0; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / EdgeSegments);
            var place = Transform.Position + new Vector3(sin, 0, cos) * Radius;
            line.Points.Add(place with { Y = water.Height(place.X, place.Z) + 0.1f });
        }
    }

    protected override void OnUpdate()
    {
        Shrink();
        DrawEdge();
        Storm.Set(Middle, Radius, Radius > 0 ? 1 : 0);
        SteerCoPilotInside();
    }

    private void Shrink()
    {
        if (m_nextSafeArea is not { } next)
            return;
        // SecondsTo counts up again after the moment, but by then the server has sent the circle that was reached.
        var left = SecondsTo(next);
        var shrinks = StaticData.GetConfigFloatOrDefault("FFA_SAFE_AREA_SHRINK_TIME", 10);
        var counts = StaticData.GetConfigFloatOrDefault("FFA_SAFE_AREA_SHRINK_COUNTER_START_TIME", 10);
        var timer = SafeZoneUI.Instance;
        if (left < shrinks)
        {
            timer?.SetActive(false);
            if (left <= 0)
                Set(next.radius, next.origin);
            else if (m_currentSafeArea is { } now)
                Set(Maths.Lerp(now.radius, next.radius, Math.Clamp(1 - left / shrinks, 0, 1)), null);
        }
        else if (left <= shrinks + counts)
        {
            timer?.SetActive(true).SetShrinkTime(left - shrinks);
        }
    }

    private static float SecondsTo(Proto.SafeArea next) => Frame.FramesToSeconds(Math.Abs((int)(BattleClock.Frame.Id - next.timestamp)));

    /// <summary>Sends the co-pilot towards the middle when the ship is about to leave the circle, or must set out for the next one. By itself the co-pilot knows only enemies and coasts.</summary>
    private void SteerCoPilotInside()
    {
        const float pause = 2, turn = 4.5f, rim = 1.5f, spare = 8, detour = 1.5f;
        m_secondsToSteering -= GameTime.Delta;
        if (m_secondsToSteering > 0 || Radius <= 0 || InstanceController.Instance?.CurrentPlayerBoat is not { AutoPilot: { CurrentMode: AutoPilot.Mode.CoPilot } pilot } ship)
            return;
        var place = ship.Canonical.Position.ToPlane();
        var soon = place + ship.Canonical.Velocity.ToPlane() * turn;
        float Way(Vector2 middle) => MathF.Max((place - new PlaneVector(middle.X, middle.Y)).magnitude, (soon - new PlaneVector(middle.X, middle.Y)).magnitude);
        var (middle, radius) = (Middle, Radius);
        if (Next is { } coming && SecondsTo(m_nextSafeArea!) < spare + detour * Way(coming.Middle) / MathF.Max(ship.Player.Speed, 0.5f))
            (middle, radius) = coming;
        if (Way(middle) < radius - rim)
            return;
        m_secondsToSteering = pause;
        pilot.SailTo(new PlaneVector(middle.X, middle.Y));
    }
}
