using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>The circle that shrinks when everybody fights for himself.</summary>
public sealed class SafeArea : Behaviour
{
    /// <summary>Pieces of the line that shows its edge.</summary>
    private const int Pieces = 120;

    /// <summary>Has the radius 1 at scale 1.</summary>
    [Bound] private SceneObject? m_graphics;
    private Proto.SafeArea? m_currentSafeArea, m_nextSafeArea;

    public float Radius { get; private set; }

    protected override void OnStart()
    {
        if (PlayedMap.ArenaRules.MatchType() == Data.MatchType.Type.FFA)
            return;
        Object.Active = false;
        Destroy();
    }

    protected override void OnEnable() => this.Listen<Proto.SafeArea>(OnSafeArea);

    private void OnSafeArea(Proto.SafeArea message)
    {
        if (message.is_next)
        {
            m_nextSafeArea = message;
            return;
        }
        (m_currentSafeArea, m_nextSafeArea) = (message, null);
        Set(message.radius, message.origin);
    }

    private void Set(float radius, Proto.Vector2? origin)
    {
        Radius = radius;
        if (origin != null)
            Transform.Position = new Vector3(origin.x, 0, origin.y);
        if (m_graphics == null)
            return;
        m_graphics.Transform.LocalScale = new Vector3(radius, m_graphics.Transform.LocalScale.Y, radius);
        if (radius <= 0.01f)
            m_graphics.Active = false;
    }

    /// <summary>The edge lies on the waves.</summary>
    private void DrawEdge()
    {
        if (m_graphics is not { Active: true } || m_graphics.Get<LineRenderer>() is not { } line || SubdivisionWater.Instance is not { } water)
            return;
        line.Points.Clear();
        for (var i = 0; i <= Pieces && Radius > 0; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / Pieces);
            var place = Transform.Position + new Vector3(sin, 0, cos) * Radius;
            line.Points.Add(place with { Y = water.Height(place.X, place.Z) + 0.15f });
        }
    }

    protected override void OnUpdate()
    {
        DrawEdge();
        if (m_nextSafeArea is not { } next)
            return;
        // Counted alike before and after the moment; the server names the reached circle then.
        var left = Frame.FramesToSeconds(Math.Abs((int)(BattleClock.Frame.Id - next.timestamp)));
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
}
