using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the rings on the water that the teams capture, in the colour of the team that is capturing each.</summary>
public sealed class CaptureRing : SingletonBehaviour<CaptureRing>
{
    private static readonly Colour s_free = Colour.Parse("#FAF6E8/0.7"), s_own = ZorthColors.friendly with { A = 0.85f }, s_other = ZorthColors.enemy with { A = 0.85f };

    [Bound] private SceneObject m_ringPrefab = null!;
    private readonly List<Ring> m_rings = [];

    private sealed class Ring(MapArea area, WaterCircle circle)
    {
        public MapArea Area { get; } = area;

        /// <summary>The team that is capturing it; null for none.</summary>
        public uint? Side { get; set; }

        public void Paint() => circle.Set(Area.Radius, Side == null ? s_free : Side == PlayedMap.PlayerTeam ? s_own : s_other);
    }

    private static bool IsPointControl => PlayedMap.ArenaRules.GuessGameMode() == ArenaRulesExtensions.GameMode.POINT_CONTROL;

    /// <summary>The rings of this battle: all of the map's if the mode is to hold them, otherwise only the first.</summary>
    public static IEnumerable<MapArea> Areas
    {
        get
        {
            var rings = PlayedMap.ArenaRules.Capture() ? InstanceController.Instance?.MapFile?.Rings ?? [] : [];
            return IsPointControl ? rings : rings.Take(1);
        }
    }

    protected override void OnStart()
    {
        if (ArenaController.Instance == null)
            return;
        foreach (var area in Areas)
        {
            var made = m_ringPrefab.CopyDetached("Ring");
            made.Transform.LocalPosition = new Vector3(area.Place.X, 0, area.Place.Y);
            made.Active = true;
            made.SetParent(Object);
            m_rings.Add(new Ring(area, made.Require<WaterCircle>()));
        }
        Paint();
        if (!IsPointControl)
            this.Listen<CaptureState>(OnCaptureState);
        this.Listen(PlayedMap.OnObservedTeamChanged, Paint);
    }

    /// <summary>Whether the other team is capturing the ring that is nearest to a position.</summary>
    public bool IsOtherTeamCapturing(Vector3 place) => m_rings.MinBy(ring => Distance(ring.Area, place)) is { Side: { } side } && side != PlayedMap.PlayerTeam;

    private static float Distance(in MapArea area, Vector3 place) => Vector2.Distance(area.Place, new Vector2(place.X, place.Z));

    // The message is about a single ring. It keeps the colour of the team that has captured a part of it, also when nobody is there.
    private void OnCaptureState(CaptureState message)
    {
        foreach (var ring in m_rings)
            ring.Side = message.scores.LastOrDefault()?.team_index;
        Paint();
    }

    /// <summary>Finds out which team holds each ring if the mode is to hold them. The server reports only points then, so the visible ships inside the ring decide.</summary>
    protected override void OnLateUpdate()
    {
        if (m_rings.Count == 0 || !IsPointControl)
            return;
        foreach (var ring in m_rings)
        {
            var side = TeamAloneIn(ring.Area);
            if (side == ring.Side)
                continue;
            ring.Side = side;
            ring.Paint();
        }
    }

    private static uint? TeamAloneIn(in MapArea area)
    {
        uint? side = null;
        foreach (var boat in InstanceController.Instance!.Boats.Values)
        {
            if (boat.Dead || !boat.Object.ActiveInScene || Distance(area, boat.Transform.Position) > area.Radius)
                continue;
            if (side != null && side != boat.Player.Team)
                return null;
            side = boat.Player.Team;
        }
        return side;
    }

    private void Paint()
    {
        foreach (var ring in m_rings)
            ring.Paint();
    }
}
