/*
 * Turns world positions into places on a square chart by means of one matrix, which OnCreate takes
 * from a camera that looks straight down. Events add, replace and remove the icons of boats and
 * flags, which are kept in dictionaries by the object they follow. OnStart adds the fixed circles
 * for capture areas and team bases. The late update then moves the icons and passes the storm's
 * circles to the StormChart. When the observed team changes, the bases are painted again and the
 * icons are made anew, because the prefab depends on the side.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Hud;

/// <summary>The map in the corner of the screen, with land, ships, flags and the areas to capture. North is up.</summary>
[UpdateOrder(UpdateOrders.SignParts)]
public sealed class Minimap : Behaviour
{
    /// <summary>The margin round the map, in world units.</summary>
    private const float Margin = 3;

    [Bound] private Image m_chart = null!;
    [Bound] private StormChart? m_storm;

    /// <summary>A camera that never draws. Its view is used to transform positions.</summary>
    [Bound] private Camera m_camera = null!;
    [Bound] private SceneObject m_playerPrefab = null!;
    [Bound] private SceneObject m_friendlyPrefab = null!;
    [Bound] private SceneObject m_enemyPrefab = null!;
    [Bound] private SceneObject m_fleetFriendPrefab = null!;
    [Bound] private SceneObject m_friendlyFlagPrefab = null!;
    [Bound] private SceneObject m_enemyFlagPrefab = null!;
    [Bound] private SceneObject m_captureAreaPrefab = null!;
    [Bound] private SceneObject m_teamBasePrefab = null!;
    private readonly Dictionary<Boat, SceneObject> m_mapIcons = [];
    private readonly Dictionary<IFlag, SceneObject> m_flags = [];
    /// <summary>
    /// Base circles with their teams, kept so that PaintBases can colour them again when the
    /// observed team changes.
    /// </summary>
    private readonly List<(Image Circle, uint Team)> m_bases = [];
    /// <summary>
    /// How far the icons of boats stay inside the chart's edge, in the chart's local units.
    /// </summary>
    private const float IconRadius = 14;

    /// <summary>
    /// Computed once in OnCreate. Moving or resizing the camera later has no effect on the map
    /// unless this is computed again.
    /// </summary>
    private Matrix4x4 m_worldToMinimap;

    protected override void OnCreate()
    {
        this.Listen(InstanceController.OnBoatAdded, AddBoat);
        this.Listen(InstanceController.OnBoatRemoved, RemoveBoat);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen(ArenaController.OnNewFlag, AddFlag);
        this.Listen(PlayedMap.OnObservedTeamChanged, ChangeSides);
        var map = InstanceController.Instance?.MapFile;
        m_camera.Aspect = 1;
        m_camera.Draws = false;
        m_camera.IsOrthographic = true;
        // An orthographic size is half the height of the view. The larger half extent is used so
        // that the square view holds the whole map: half extents of 40 and 30 give 43 with the
        // margin.
        m_camera.OrthographicSize = Math.Max(map?.HalfWidth ?? 40, map?.HalfHeight ?? 40) + Margin;
        m_camera.Transform.Position = new Vector3(0, 100, 0);
        // Looking down with world Z as the up direction puts +Z at the top of the chart.
        m_camera.Transform.Rotation = Angles.Look(-Vector3.UnitY, Vector3.UnitZ);
        // Must come after the lines above, since the matrix depends on the aspect, size, position
        // and rotation.
        m_worldToMinimap = m_camera.ViewProjection;
        m_camera.Enabled = false;
        if (PlayedMap.MapData?.FileName is { } scene)
            m_chart.Sprite = Sprite.Load(scene + "_Minimap");
    }

    protected override void OnStart()
    {
        if (ArenaController.Instance == null)
            return;
        foreach (var area in CaptureRing.Areas)
            AddCircle(m_captureAreaPrefab, area.Place, area.Radius);
        if (!PlayedMap.ArenaRules.CaptureTheFlag())
            return;
        foreach (var place in PlayedMap.CurrentMap?.team_bases ?? [])
        {
            var circle = AddCircle(m_teamBasePrefab, new Vector2(place.position_x, place.position_y), place.radius);
            m_bases.Add((circle.Require<Image>(), place.team));
        }
        PaintBases();
    }

    private void PaintBases()
    {
        foreach (var (circle, team) in m_bases)
            circle.Colour = team == PlayedMap.PlayerTeam ? ZorthColors.friendly : ZorthColors.enemy;
    }

    private void ChangeSides()
    {
        PaintBases();
        // A copy of the keys is needed because AddBoat removes and inserts entries in the
        // dictionary during the loop. The same goes for the flags below.
        foreach (var boat in m_mapIcons.Keys.ToList())
            AddBoat(boat);
        foreach (var flag in m_flags.Keys.ToList())
            AddFlag(flag);
    }

    private SceneObject AddCircle(SceneObject prefab, Vector2 place, float radius)
    {
        var made = prefab.Copy(Object);
        made.Active = true;
        // Directly after the chart, so that the circle is drawn over the land but under siblings
        // with a higher index.
        made.SiblingIndex = m_chart.Object.SiblingIndex + 1;
        made.Transform.LocalPosition = ToChart(new Vector3(place.X, 0, place.Y));
        // This is a diameter. The chart's width stands for twice the orthographic size, so the two
        // factors of 2 cancel out: radius 10 at size 43 on a chart 200 wide gives about 46.5.
        made.Rect.SizeDelta = new Vector2(radius / m_camera.OrthographicSize * m_chart.Rect.Width);
        return made;
    }

    private Vector3 ToChart(Vector3 world)
    {
        // The matrix gives -1 to 1 across the view, and half the width scales that to local units.
        // An orthographic view needs no division by W. At size 43 and width 200, a world X of 21.5
        // becomes 0.5 and then 50.
        var at = Vector3.Transform(world, m_worldToMinimap) * (m_chart.Rect.Width / 2);
        return new Vector3(at.X, at.Y, 0);
    }

    private void AddBoat(Boat boat)
    {
        var own = InstanceController.Instance?.Players.GetValueOrDefault(PlayedMap.PlayerID);
        // The order of the tests matters: the player's own boat first, then enemies, then friends
        // of the same fleet. Fleet 0 counts as no fleet, so two players without one aren't shown
        // as fleet friends.
        var prefab = boat.Player.ID == PlayedMap.PlayerID ? m_playerPrefab
            : boat.Player.Team != PlayedMap.PlayerTeam ? m_enemyPrefab
            : boat.Player.Fleet != 0 && own?.Fleet == boat.Player.Fleet ? m_fleetFriendPrefab : m_friendlyPrefab;
        // Makes the method usable for replacing an icon too: without it, the old icon would stay
        // on the map with nothing to move or destroy it.
        RemoveBoat(boat);
        m_mapIcons[boat] = prefab.Copy(Object, boat.Player.Name);
        // The player's own icon is drawn above the others, so that it can be found among them.
        if (InstanceController.Instance?.CurrentPlayerBoat is { } mine && m_mapIcons.TryGetValue(mine, out var icon))
            icon.MoveLast();
    }

    private void RemoveBoat(Boat boat)
    {
        if (m_mapIcons.Remove(boat, out var icon))
            icon.Destroy();
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        // Takes the icon away at the moment of death. A later OnBoatRemoved for the same boat
        // finds no entry and does nothing.
        if (player.ActiveBoat is { } boat)
            RemoveBoat(boat);
    }

    private void AddFlag(IFlag flag)
    {
        // A flag that isn't a Flag with the player's team gets the enemy prefab.
        var made = (flag is Flag { Team: var team } && team == PlayedMap.PlayerTeam ? m_friendlyFlagPrefab : m_enemyFlagPrefab).Copy(Object);
        made.Active = true;
        if (m_flags.Remove(flag, out var old))
            old.Destroy();
        m_flags[flag] = made;
    }

    private ChartCircle ToChart((Vector2 Middle, float Radius) circle)
    {
        var at = ToChart(new Vector3(circle.Middle.X, 0, circle.Middle.Y));
        // Halved, unlike in AddCircle, because a ChartCircle holds a radius and not a width.
        return new ChartCircle(new Vector2(at.X, at.Y), circle.Radius / m_camera.OrthographicSize * m_chart.Rect.Width / 2);
    }

    protected override void OnLateUpdate()
    {
        if (SafeArea.Instance is { Radius: > 0 } calm)
            m_storm?.Show(ToChart((calm.Middle, calm.Radius)), calm.Next is { } next ? ToChart(next) : null);
        foreach (var (boat, icon) in m_mapIcons)
        {
            // A hidden icon keeps its entry, so it comes back if the boat is active and alive
            // again.
            icon.Active = boat.IsAlive() && boat.Object.Active;
            if (!icon.Active)
                continue;
            // Ships outside the map are shown at its edge.
            var rim = new Vector3(m_chart.Rect.Width / 2 - IconRadius);
            icon.Transform.LocalPosition = Vector3.Clamp(ToChart(boat.Transform.Position), -rim, rim);
            // The player's own arrow shows the direction of the camera, the others that of their ship.
            var way = boat == InstanceController.Instance?.CurrentPlayerBoat && SimpleCamera.Instance?.Camera is { } camera ? camera.Transform.Forward : boat.Transform.Forward;
            // Angles count anticlockwise from up: a ship heading to +Z gets 0 degrees, one heading
            // to +X gets -90 and points right.
            icon.Transform.LocalAngles = new Vector3(0, 0, MathF.Atan2(-way.X, way.Z) * 180 / MathF.PI);
        }
        foreach (var (flag, icon) in m_flags)
            icon.Transform.LocalPosition = ToChart(flag.Object.Transform.Position);
    }
}
