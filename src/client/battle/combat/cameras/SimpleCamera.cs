using System.Globalization;
using System.Numerics;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>The battle's camera. It blends the positions that its controllers set, moves there smoothly, and stays out of walls and water.</summary>
[UpdateOrder(UpdateOrders.Camera)]
public sealed class SimpleCamera : SingletonBehaviour<SimpleCamera>
{
    private const float MaxShakeMagnitudePosition = 0.15f;
    private const float MaxShakeMagnitudeTarget = 0.075f;

    /// <summary>The camera doesn't come nearer to the ship than this, or the ship wouldn't fit into the picture. Land that is in front of it then isn't drawn.</summary>
    private const float MinDistance = 3.2f;

    private const float HideSeconds = 0.25f;

    private Camera? m_camera;
    private readonly List<CameraController> m_controllers = [];
    private Vector3 m_lookAtVelocity, m_positionVelocity, m_collisionVelocity;
    private bool m_isBehindLand;
    private float m_hiddenLandShare;
    private bool m_initialized, m_failAnalyticsSent;

    public Vector3 LookAtTarget { get; set; }

    public Vector3 LookAtCurrent { get; set; }

    public float LookAtSmoothTime { get; set; } = 0.2f;

    public Vector3 PositionTarget { get; set; }

    public Vector3 PositionCurrent { get; set; }

    public float PositionSmoothTime { get; set; } = 0.1f;

    public Vector3 CollisionTarget { get; private set; }

    /// <summary>The camera's position without shaking.</summary>
    public Vector3 CollisionCurrent { get; private set; }

    public float CollisionSmoothTime { get; set; } = 0.1f;

    /// <summary>Whether walls push the camera towards the ship.</summary>
    public bool EnableWallCollisions { get; set; } = true;

    public Vector3 CameraUp { get; set; } = Vector3.UnitY;

    public CameraShaker Shaker { get; } = new();

    /// <summary>The field of view without zoom.</summary>
    public float DefaultCameraFov { get; private set; } = 60;

    public Camera? Camera { get => m_camera ?? Get<Camera>(); set => m_camera = value; }

    /// <summary>The controllers that are blended, the lowest priority first.</summary>
    public IReadOnlyList<CameraController> Controllers => m_controllers;

    protected override void OnCreate()
    {
        base.OnCreate();
        // Controllers that were enabled before the camera existed are added now.
        foreach (var controller in Scenes.FindAll<CameraController>())
        {
            if (controller.TakesPart)
                OnAddCameraController(controller);
        }
    }

    protected override void OnStart()
    {
        DefaultCameraFov = Camera?.FieldOfView ?? DefaultCameraFov;
        this.Listen(AutoPilot.SteeringChanged, ForceFollowBoatOrientation);
    }

    protected override void OnDestroy()
    {
        AudioEar.Watched = null;
        ClearView.LandTransparency = 0;
        base.OnDestroy();
    }

    public void OnAddCameraController(CameraController controller)
    {
        if (!m_controllers.Contains(controller))
            m_controllers.Add(controller);
        OnCameraControllerChange();
    }

    public void OnRemoveCameraController(CameraController controller)
    {
        m_controllers.Remove(controller);
        OnCameraControllerChange();
    }

    public void OnCameraControllerChange()
    {
        var sorted = m_controllers.OrderBy(c => c.Priority).ToArray();
        m_controllers.Clear();
        m_controllers.AddRange(sorted);
    }

    public void ForceFollowBoatOrientation(bool force)
    {
        foreach (var controller in m_controllers)
            controller.ForceFollowBoatOrientation = force;
    }

    /// <summary>Moves the camera at once.</summary>
    public void Reset(Vector3 lookAt, Vector3 position)
    {
        LookAtTarget = LookAtCurrent = lookAt;
        PositionTarget = PositionCurrent = CollisionTarget = CollisionCurrent = position;
        m_lookAtVelocity = m_positionVelocity = m_collisionVelocity = Vector3.Zero;
        CameraUp = Vector3.UnitY;
        Place(position, lookAt);
        m_initialized = true;
    }

    public void ResetCurrent() => Reset(LookAtTarget, PositionTarget);

    /// <summary>Turns the camera at once about an axis through a point.</summary>
    /// <param name="angle">Degrees.</param>
    public void DirectRotate(float angle, Vector3 axis, Vector3 origin)
    {
        if (axis.LengthSquared() < 1e-10f)
            return;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), angle * MathF.PI / 180);
        PositionCurrent = origin + Vector3.Transform(PositionCurrent - origin, turn);
        PositionTarget = origin + Vector3.Transform(PositionTarget - origin, turn);
    }

    protected override void OnUpdate()
    {
        if (!m_initialized && m_controllers.Count == 0 && StartView() is { } view)
            Reset(view.LookAt, view.Position);
        if (!m_initialized || Camera is not { } camera)
            return;
        Blend();
        PositionCurrent = SmoothDamp.Step(PositionCurrent, PositionTarget, ref m_positionVelocity, PositionSmoothTime, GameTime.Delta);
        LookAtCurrent = SmoothDamp.Step(LookAtCurrent, LookAtTarget, ref m_lookAtVelocity, LookAtSmoothTime, GameTime.Delta);

        Shaker.Update();
        // A narrow field of view would make the shaking look larger.
        var zoom = camera.FieldOfView / DefaultCameraFov;
        var positionShake = Limit(Shaker.Apply(PositionCurrent, 0) * zoom, MaxShakeMagnitudePosition);
        var targetShake = Limit(Shaker.Apply(LookAtCurrent, 1) * zoom, MaxShakeMagnitudeTarget);

        CollisionTarget = AvoidWallsAndWater(PositionCurrent, camera.Near);
        var collision = m_collisionVelocity;
        CollisionCurrent = SmoothDamp.Step(CollisionCurrent, CollisionTarget, ref collision, CollisionSmoothTime, GameTime.Delta);
        m_collisionVelocity = collision;
        Place(CollisionCurrent + positionShake, LookAtCurrent + targetShake);
        HideLand();
        ReportOutOfBounds(CollisionCurrent + positionShake);
    }

    /// <summary>The view before there is a ship to follow: from behind the team's start into the arena.</summary>
    private static (Vector3 LookAt, Vector3 Position)? StartView()
    {
        if (InstanceController.Instance?.MapFile is not { } map || (map.Starts.ElementAtOrDefault((int)PlayedMap.PlayerTeam - 1) ?? map.Starts.FirstOrDefault(start => start != null)) is not { } start)
            return null;
        var (sin, cos) = MathF.SinCos(start.Heading * MathF.PI / 180);
        var (place, ahead) = (new Vector3(start.Place.X, 0, start.Place.Y), new Vector3(sin, 0, cos));
        return (place + ahead * 8, place - ahead * 7 + new Vector3(0, 6, 0));
    }

    private void Blend()
    {
        if (m_controllers.Count == 0)
        {
            (LookAtTarget, PositionTarget) = StartView() ?? (Vector3.Zero, Vector3.UnitZ);
            CameraUp = Vector3.UnitY;
            return;
        }
        // The first one counts fully, whatever its weight.
        (LookAtTarget, PositionTarget, CameraUp) = (m_controllers[0].LookAtTarget, m_controllers[0].PositionTarget, m_controllers[0].CameraUp);
        for (var i = 1; i < m_controllers.Count; i++)
        {
            var weight = Math.Clamp(m_controllers[i].Weight, 0, 1);
            LookAtTarget = Vector3.Lerp(LookAtTarget, m_controllers[i].LookAtTarget, weight);
            PositionTarget = Vector3.Lerp(PositionTarget, m_controllers[i].PositionTarget, weight);
            CameraUp = Vector3.Lerp(CameraUp, m_controllers[i].CameraUp, weight);
        }
    }

    private static Vector3 Limit(Vector3 shake, float most) =>
        shake.LengthSquared() > most * most ? Vector3.Normalize(shake) * most : shake;

    private Vector3 AvoidWallsAndWater(Vector3 place, float near)
    {
        var way = place - LookAtCurrent;
        if (EnableWallCollisions && way.LengthSquared() > 1e-8f && DistanceToWall(way) is { } wall)
            place = LookAtCurrent + Vector3.Normalize(way) * wall;
        if (SubdivisionWater.Instance is { } water)
            place.Y = MathF.Max(place.Y, water.Height(place.X, place.Z) + near);
        return place;
    }

    /// <summary>The distance to a wall in a direction; null if there is none. Drawn land counts, since the colliders for shells are larger; without a drawn map those do.</summary>
    private float? DistanceToWall(Vector3 way)
    {
        if (MapWorld.Current?.Land is { } land)
            return land.FindHit(LookAtCurrent, Vector3.Normalize(way), way.Length()) is { } met ? MathF.Max(MinDistance, met) : null;
        return Physics.Raycast(new Ray(LookAtCurrent, way), way.Length(), 1 << Layers.Default)?.Distance;
    }

    /// <summary>
    /// Hides a cliff while the camera is inside it. The camera can't avoid it: nearer, the ship would fill the picture, and from above no enemies would be seen.
    /// </summary>
    private void HideLand()
    {
        m_isBehindLand = MapWorld.Current?.Land is { } land && ViewObstruction.IsHidden(land, CollisionCurrent, LookAtCurrent, m_isBehindLand);
        m_hiddenLandShare = Math.Clamp(m_hiddenLandShare + (m_isBehindLand ? 1 : -1) * GameTime.Delta / HideSeconds, 0, 1);
        ClearView.LandTransparency = m_hiddenLandShare;
    }

    private void Place(Vector3 position, Vector3 lookAt)
    {
        if (Camera is not { } camera)
            return;
        camera.Transform.Position = position;
        camera.Transform.LookAt(lookAt, CameraUp);
        AudioEar.Watched = LookAtCurrent;
    }

    private void ReportOutOfBounds(Vector3 place)
    {
        if (m_failAnalyticsSent || MathF.Abs(place.X) < 200 && MathF.Abs(place.Y) < 100 && MathF.Abs(place.Z) < 200)
            return;
        m_failAnalyticsSent = true;
        var facts = new Dictionary<string, string>
        {
            ["pos.x"] = place.X.ToString(CultureInfo.InvariantCulture),
            ["pos.y"] = place.Y.ToString(CultureInfo.InvariantCulture),
            ["pos.z"] = place.Z.ToString(CultureInfo.InvariantCulture),
        };
        if (ArenaController.Instance is { } arena)
            facts["time_remaining"] = arena.TimeRemaining.ToString(CultureInfo.InvariantCulture);
        Analytics.Log("camera_out_of_bounds", facts, true);
    }
}
