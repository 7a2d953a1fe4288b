/*
 * Builds a flat mesh of small patches on the water in every late update, from the boat's current
 * throttle and rudder. With any throttle, ShowPath lays the patches along a line or a circle; with
 * rudder alone, ShowTurn lays two arcs. Both go through AddPatch, which fills four vertices and
 * counts the patch in m_patches; OnLateUpdate resets that count first and afterwards writes the
 * triangles for it. The mesh is made when the option is first found on, and is later only hidden,
 * not removed.
 */
using System.Numerics;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows on the water where throttle and rudder will move the player's ship: patches along its path, or arcs round the hull if it turns on the spot.</summary>
[UpdateOrder(UpdateOrders.Decals)]
public sealed class MovementIndicator : Behaviour
{
    private const int MovementSegments = 10;
    /// <summary>
    /// The spacing is less than a patch's length, so neighbours overlap by 0.03. The ten patches
    /// reach from 0 to 9 * 0.095 + 0.125 = 0.98 along the path.
    /// </summary>
    private const float MovementLineWidth = 0.25f, MovementLineHeight = 0.125f, MovementSegmentSpacing = 0.095f;
    private const int RotationSegmentsPerSide = 9;
    private const float RotationLineWidth = 0.185f, RotationLineHeight = 0.0925f;
    private const float Lift = 0.06f;

    [Bound] private Colour m_colour = Colour.Parse("#7BE495");
    private PlayerBoat m_boat = null!;
    private FlatMesh m_mesh = null!;
    /// <summary>
    /// Null until MakeMesh has run, which also sets m_boat and m_mesh, so test this before using
    /// either of them.
    /// </summary>
    private SceneObject? m_meshParent;
    private int m_patches;
    private bool m_isWanted;

    protected override void OnCreate()
    {
        if (PlayedMap.CurrentMap == null || PlayedMap.IsHub)
            Destroy();
    }

    protected override void OnStart()
    {
        ReadOptions();
        this.Listen(ZorthOptions.Changed, ReadOptions);
    }

    private void ReadOptions()
    {
        m_isWanted = ZorthOptions.GetBool("controls.movement_indicator");
        if (m_isWanted && m_meshParent == null)
            MakeMesh();
    }

    private void MakeMesh()
    {
        m_boat = Require<PlayerBoat>();
        m_meshParent = new SceneObject("MovementIndicators");
        m_mesh = new FlatMesh(m_meshParent);
        m_meshParent.SetParent(Object);
        // The two arcs need the most room: 18 patches, thus 72 vertices and 108 indices. The
        // path's 10 fit in as well; a larger number of segments there must be counted here.
        const int most = 2 * RotationSegmentsPerSide;
        m_mesh.Reserve(most * 4, most * 6);
    }

    /// <summary>
    /// The mesh is missing if the option was never on.
    /// </summary>
    protected override void OnDestroy() => m_mesh?.Dispose();

    protected override void OnLateUpdate()
    {
        if (m_meshParent == null)
            return;
        var throttle = Math.Clamp(m_boat.GetThrottle(), -1, 1);
        var turning = Math.Clamp(m_boat.GetTurning(), -1, 1);
        var shown = m_isWanted && !m_boat.Dead && (throttle != 0 || turning != 0);
        m_mesh.Shown = shown;
        if (!shown)
            return;
        m_patches = 0;
        if (throttle != 0)
            ShowPath(throttle, turning);
        else if (turning != 0)
            ShowTurn(turning);
        // Two triangles for each patch, sharing the edge between corners 1 and 2. Patch 1 gets 4,
        // 6, 5 and 5, 6, 7. This depends on the order in which AddPatch sets the corners.
        for (var i = 0; i < m_patches; i++)
        {
            var (corner, index) = (4 * i, 6 * i);
            (m_mesh.Triangles[index], m_mesh.Triangles[index + 1], m_mesh.Triangles[index + 2]) = (corner, corner + 2, corner + 1);
            (m_mesh.Triangles[index + 3], m_mesh.Triangles[index + 4], m_mesh.Triangles[index + 5]) = (corner + 1, corner + 2, corner + 3);
        }
        m_mesh.Upload(6 * m_patches);
    }

    /// <summary>
    /// Drops the height: Y of the result is the world's Z.
    /// </summary>
    private static Vector2 Flat(Vector3 v) => new(v.X, v.Z);

    /// <summary>
    /// The angle is in radians, and a positive one turns from X towards Z: (1, 0) by a quarter turn
    /// becomes (0, 1).
    /// </summary>
    private static Vector2 Turned(Vector2 v, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return new Vector2(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
    }

    private void ShowPath(float throttle, float turning)
    {
        var (ahead, stats) = (throttle < 0 ? -1f : 1f, m_boat.Stats);
        // Reversed when going astern, so that the rest of the method can treat the direction of
        // travel as ahead.
        var bow = Vector2.Normalize(Flat(m_boat.Transform.Forward)) * ahead;
        var start = Flat(m_boat.Transform.Position) + bow * (m_boat.HitBox.Extents.Z * 2 / 3);
        // Speed divided by rate of turn: throttle 1, Speed 6, rudder 0.5 and Agility 2 give 6 / 1
        // = 6. Zero marks a straight path and also avoids dividing by a rudder of zero.
        var radius = turning != 0 ? MathF.Abs(throttle) * stats.Speed / (MathF.Abs(turning) * stats.Agility) : 0;
        for (var i = 0; i < MovementSegments; i++)
        {
            var way = i * MovementSegmentSpacing + MovementLineHeight / 2;
            var (place, direction) = (start + bow * way, bow);
            if (radius > 0)
            {
                // Along a circle; in the plane of x and z a turn to starboard runs clockwise.
                var angle = -way / radius * MathF.Sign(turning);
                // The circle's centre is at start + side, so turning side back from there gives
                // the place. With radius 2, a way of 0.9175 is an angle of 0.459, which puts the
                // patch about 0.89 ahead and 0.21 to the side.
                var side = Turned(bow, MathF.PI / 2 * (angle < 0 ? -1 : 1)) * radius;
                place = start + side - Turned(side, angle);
                direction = Turned(bow, angle);
            }
            AddPatch(place, direction * (MovementLineHeight / 2), MovementLineWidth / 2, Fading(i / (float)MovementSegments));
        }
    }

    private void ShowTurn(float turning)
    {
        var middle = Flat(m_boat.Transform.Position);
        var bow = Vector2.Normalize(Flat(m_boat.Transform.Forward));
        // Only the rudder's sign counts here, not its size.
        var quarter = turning > 0 ? -MathF.PI / 2 : MathF.PI / 2;
        for (var side = 0; side < 2; side++)
        {
            // The spokes run from 10 to 90 degrees off the bow, and on the second pass off the
            // stern. Patches grow from a third to full size while they fade.
            for (var j = 1; j <= RotationSegmentsPerSide; j++)
            {
                var share = j / (float)RotationSegmentsPerSide;
                var spoke = Turned(bow, quarter * share + side * MathF.PI);
                var size = 0.25f + 0.75f * share;
                AddPatch(middle + spoke * m_boat.HitBox.Extents.Z, Turned(spoke, quarter) * (size * RotationLineHeight / 2), size * RotationLineWidth / 2,
                    Fading((j - 1) / (float)RotationSegmentsPerSide));
            }
        }
    }

    /// <summary>
    /// The cube keeps the first patches strong: at share 0.5 the alpha is still 0.875 of the full
    /// one, at 0.9 only 0.271.
    /// </summary>
    private uint Fading(float share) => m_colour.WithAlpha(m_colour.A * (1 - share * share * share)).Premultiplied;

    /// <summary>Adds a patch to the mesh. It is narrower at the front, so that it points forward.</summary>
    private void AddPatch(Vector2 middle, Vector2 along, float halfWidth, uint colour)
    {
        // The direction comes from along, whose length is half the patch's, so it must not be
        // zero.
        var across = Vector2.Normalize(new Vector2(along.Y, -along.X)) * halfWidth;
        var corner = 4 * m_patches++;
        SetVertex(corner, middle - along - across, colour);
        SetVertex(corner + 1, middle - along + across, colour);
        SetVertex(corner + 2, middle + along - across * 0.6f, colour);
        SetVertex(corner + 3, middle + along + across * 0.6f, colour);
    }

    private void SetVertex(int corner, Vector2 at, uint colour)
    {
        // The height is taken at each corner, so a patch tilts with the waves; Lift keeps it above
        // the surface. Without water the height is 0.
        m_mesh.Positions[corner] = new Vector3(at.X, (SubdivisionWater.Instance?.Height(at.X, at.Y) ?? 0) + Lift, at.Y);
        m_mesh.Colours[corner] = colour;
    }
}
