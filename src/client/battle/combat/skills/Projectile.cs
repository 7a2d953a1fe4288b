using System.Numerics;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Motion;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>
/// A shell, torpedo, mine or anything else that a skill puts into the world. It follows the curve of its skill. Collisions are tested in whole simulation
/// frames, and its visible part moves smoothly between them. The skill decides what happens at a hit.
/// </summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed partial class Projectile : Behaviour
{
    public enum CollisionType
    {
        NONE,
        TERRAIN,
        WATER,
        SHIELD,
        PLAYER_ENEMY,
        PLAYER_TEAM,
        PLAYER_SELF,
        PLAYER_TEAMMATES,
        PLAYER_OTHERS,
        PLAYER_NOT_SELF,
    }

    /// <param name="Time">Sorts the collisions of one step: the share of the step, or the distance for terrain and shields.</param>
    public readonly record struct Collision(float Time, Vector3 Point, Vector3 Normal, CollisionType Type, Boat? Boat, Projectile? Projectile)
    {
        public static readonly Comparison<Collision> Comparison = (a, b) => a.Time < b.Time ? -1 : a.Time > b.Time ? 1 : 0;
    }

    // A shot that leaves this area is removed.
    private const float KillThresholdYn = -100;
    private const float KillThresholdYp = 100;
    private const float KillThresholdXz = 200;

    /// <summary>Collisions with a greater <see cref="Collision.Time"/> are left to the next step.</summary>
    private const float LatestCollision = 1.5f;
    private const float Nothing = 1e-5f;

    public const int TerrainMask = Layers.Terrain;
    public const int ShipMask = 1 << Layers.Ships;
    public const int ShieldMask = 1 << Layers.Shield;
    public const int CollisionMask = TerrainMask | ShipMask | ShieldMask;

    /// <summary>Its visible part.</summary>
    [Bound] private SceneObject m_projectile = null!;
    [Bound] private bool m_alingToVelocityDirection;
    [Bound] private bool m_playFlyBySfx;
    [Bound] private string? m_flyBySfxEvent;
    [Bound] private float m_flyBySfxPlayDistance = 10;

    /// <summary>Whether it moves along the waves, like a torpedo.</summary>
    private bool m_isWaterFollower;

    private readonly List<Collision> m_collisions = [];
    private Skill m_skill = null!;
    private Vector3 m_initialPosition, m_initialVelocity;
    private Frame m_initialFrame;
    private float m_lifetime;
    private ProjectileRow m_projectileData = null!;
    private bool m_flybySfxPlayed;
    private PhysicsState m_canonical, m_visual;
    private uint m_canonicalFrame;
    private PredictorUtility? m_pred;
    private bool m_testShipCollisions = true;

    /// <summary>The shooter.</summary>
    public InstanceController.Player Player { get; private set; } = null!;

    public Skill Skill => m_skill;

    /// <summary>The number of the activation that fired it; -1 for none. <see cref="IsServerActivationSequence"/> tells whether it is the server's number or the client's.</summary>
    public int ActivationSequence { get; set; } = -1;

    public bool IsServerActivationSequence { get; set; }

    /// <summary>The distance from its start in a straight line.</summary>
    public float Distance { get; private set; }

    /// <summary>Seconds since its start.</summary>
    public float Time => SyncedTime.FrameFixedNow - m_initialFrame.Time;

    public Vector3 Velocity => m_skill.CalculateProjectileVelocity(Time, m_initialVelocity);

    /// <summary>Whether it was removed, so that only its smoke is left.</summary>
    public bool HasBeenRemoved { get; private set; }

    /// <summary>Its visible part, which moves smoothly.</summary>
    public SceneObject VisiblePart => m_projectile;

    public ProjectileRow GetProjectileData() => m_projectileData;

    internal uint StartFrame => m_initialFrame.Id;

    /// <summary>Corrects the frame of its start to the server's.</summary>
    public void SetInitialFrame(Frame frame) => m_initialFrame = frame;

    public void Initialize(Skill skill, ProjectileRow row, Vector3 velocity, InstanceController.Player player, Frame frame, float? lifetime)
    {
        (m_skill, m_projectileData, m_initialVelocity, Player, m_initialFrame) = (skill, row, velocity, player, frame);
        m_initialPosition = Transform.Position;
        m_testShipCollisions = row.PredictShipCollisions ?? true;
        m_isWaterFollower = m_projectile.Get<FollowWater>() != null;
        m_lifetime = lifetime ?? float.MaxValue;
        m_canonical = new PhysicsState { Position = OnWater(m_initialPosition, frame.Id), Orientation = MathF.Atan2(velocity.Z, velocity.X), Velocity = velocity, Time = frame.Time };
        m_canonicalFrame = frame.Id;
        // The positions of other players' shots are less certain, so corrections are smoothed.
        if (m_isWaterFollower && player.ID != PlayedMap.PlayerID && row.Type != ProjectileType.Type.MINE)
        {
            m_visual = m_canonical;
            m_pred = new PredictorUtility();
            m_pred.AddState(m_canonical, BattleClock.Frame, false, SyncedTime.FrameFixedNow);
        }
        // What is only dropped has no direction of its own: it lies as its ship does.
        if (m_alingToVelocityDirection && player.ActiveBoat is { } boat)
            m_projectile.Transform.Rotation = boat.Transform.Rotation;
        Align(0);
    }

    private Vector3 OnWater(Vector3 place, uint frame) =>
        m_isWaterFollower && SubdivisionWater.Instance is { } water ? place with { Y = water.HeightAccurate(place.X, place.Z, Frame.FramesToSecondsWrapped(frame)) } : place;

    public Vector3 GetPositionFrameAccurate(uint frame) =>
        OnWater(PositionAfter(Frame.FramesToSeconds(frame - m_initialFrame.Id)), frame);

    /// <summary>The position after some seconds. After the end of its lifetime it doesn't move any more.</summary>
    private Vector3 PositionAfter(float seconds) => m_skill.CalculateProjectilePosition(MathF.Min(seconds, m_lifetime), m_initialPosition, m_initialVelocity);

    public Vector3 GetPositionSmooth(SyncedTime time)
    {
        var place = PositionAfter(time - m_initialFrame.Time);
        if (m_isWaterFollower && SubdivisionWater.Instance is { } water)
            place.Y = water.HeightAccurate(place.X, place.Z, time.SecondsWrapped);
        return place;
    }

    protected override void OnUpdate()
    {
        if (HasBeenRemoved)
        {
            // Its trail, smoke and marks remove themselves.
            if (Object.Children.Count == 0)
                Object.Destroy();
            return;
        }
        var now = BattleClock.Frame;
        for (var frame = m_canonicalFrame + 1; (int)(now.Id - frame) >= 0; frame++)
        {
            Step(frame);
            if (HasBeenRemoved)
                return;
        }
        Align(now.Time - m_initialFrame.Time);
        m_projectile.Transform.Position = ShownPosition(now);
        PlayFlyBy();
    }

    private Vector3 ShownPosition(Frame now)
    {
        if (m_pred == null)
            return GetPositionSmooth(SyncedTime.FrameFixedNow);
        if (now - m_pred.LatestFrame >= 4)
            m_pred.AddState(m_canonical, now, false, SyncedTime.FrameFixedNow);
        m_pred.Update(ref m_visual, SyncedTime.FrameFixedNow);
        return m_visual.Position;
    }

    private void Align(float time)
    {
        if (m_alingToVelocityDirection && m_skill.CalculateProjectileVelocity(time, m_initialVelocity) is var velocity && velocity != Vector3.Zero)
            m_projectile.Transform.Rotation = Angles.Look(velocity, Vector3.UnitY);
    }

    private void PlayFlyBy()
    {
        if (!m_playFlyBySfx || m_flybySfxPlayed || string.IsNullOrEmpty(m_flyBySfxEvent) || SimpleCamera.Instance?.Camera is not { } camera)
            return;
        if (Vector3.Distance(m_projectile.Transform.Position, camera.Transform.Position) >= m_flyBySfxPlayDistance)
            return;
        m_flybySfxPlayed = true;
        AudioPlayerWrapper.PostEvent(m_flyBySfxEvent, m_projectile);
    }

    private void Step(uint frame)
    {
        var (from, fromFrame) = (m_canonical.Position, m_canonicalFrame);
        var to = GetPositionFrameAccurate(frame);
        m_canonical.Position = to;
        m_canonicalFrame = frame;
        Distance = Vector3.Distance(to, m_initialPosition);

        m_collisions.Clear();
        TestRay(from, to);
        if (!m_isWaterFollower)
            TestWater(from, to, fromFrame);
        if (m_testShipCollisions && InstanceController.Instance is { } instance)
        {
            foreach (var player in instance.Players.Values)
                TestShip(player, from, to, frame);
        }
        m_collisions.Sort(Collision.Comparison);
        foreach (var collision in m_collisions)
        {
            if (collision.Time < LatestCollision)
                Dispatch(collision);
        }

        if (!HasBeenRemoved && Frame.FramesToSeconds(frame - m_initialFrame.Id) >= m_lifetime)
            m_skill.OnLifetime(this, to);
        if (InstanceController.DbgProjectileSim)
            DrawStep(from, to);
        if (!HasBeenRemoved && (to.Y is < KillThresholdYn or > KillThresholdYp
            || MathF.Max(MathF.Abs(to.X), MathF.Abs(to.Z)) > KillThresholdXz))
            Remove();
    }

    /// <summary>Raised when a shot hits an enemy in this client's simulation.</summary>
    internal static event Action<Projectile, Boat>? HitEnemy;

    private void Dispatch(in Collision collision)
    {
        if (collision is { Type: CollisionType.PLAYER_ENEMY, Boat: { Dead: false } enemy })
            HitEnemy?.Invoke(this, enemy);
        // Floating objects ignore wrecks.
        if (collision.Boat is not { Dead: true } || m_projectileData.Type != ProjectileType.Type.FLOATING)
        {
            switch (collision.Type)
            {
                case CollisionType.TERRAIN: m_skill.OnCollisionTerrain(this, collision); break;
                case CollisionType.WATER: m_skill.OnCollisionWater(this, collision); break;
                case CollisionType.SHIELD: m_skill.OnCollisionShield(this, collision); break;
                case CollisionType.PLAYER_ENEMY: m_skill.OnCollisionEnemy(this, collision); break;
                case CollisionType.PLAYER_TEAM: m_skill.OnCollisionTeam(this, collision); break;
                case CollisionType.PLAYER_SELF: m_skill.OnCollisionSelf(this, collision); break;
                case CollisionType.PLAYER_TEAMMATES: m_skill.OnCollisionTeammates(this, collision); break;
                case CollisionType.PLAYER_OTHERS: m_skill.OnCollisionOthers(this, collision); break;
                case CollisionType.PLAYER_NOT_SELF: m_skill.OnCollisionNotSelf(this, collision); break;
            }
        }
        m_skill.OnCollision(this, collision);
    }

    private void Add(float time, Vector3 point, Vector3 normal, CollisionType type, Boat? boat = null) =>
        m_collisions.Add(new Collision(time, point, normal, type, boat, this));

    private void TestRay(Vector3 from, Vector3 to)
    {
        var length = Vector3.Distance(from, to);
        if (length <= Nothing || Physics.Raycast(new Ray(from, to - from), length, CollisionMask) is not { } hit)
            return;
        var layer = 1 << hit.Collider.Object.Layer;
        if ((layer & TerrainMask) != 0)
        {
            Add(hit.Distance, hit.Point, hit.Normal, CollisionType.TERRAIN);
            Add(hit.Distance, hit.Point, hit.Normal, CollisionType.PLAYER_NOT_SELF);
        }
        if (m_projectileData.Type != ProjectileType.Type.TORPEDO && (layer & ShieldMask) != 0)
            Add(hit.Distance, hit.Point, hit.Normal, CollisionType.SHIELD);
    }

    private void TestWater(Vector3 from, Vector3 to, uint fromFrame)
    {
        if (SubdivisionWater.Instance is not { } water || ShotHits.FindWaterHit(water.Field, from, to, fromFrame) is not { } share)
            return;
        var point = Vector3.Lerp(from, to, share);
        Add(share, point, Vector3.UnitY, CollisionType.WATER);
        Add(share, point, Vector3.UnitY, CollisionType.PLAYER_NOT_SELF);
    }

    private void TestShip(InstanceController.Player player, Vector3 from, Vector3 to, uint frame)
    {
        if (player.ActiveBoat is not { MeshRoot: not null } boat || !boat.Object.ActiveInScene || HitShare(m_projectileData, from, to, boat, frame) is not { } share)
            return;
        var point = Vector3.Lerp(from, to, share);
        var way = (to - from).Length() > Nothing ? Vector3.Normalize(to - from) : Vector3.Zero;
        var isSameTeam = player.Team == Player.Team;
        if (player == Player)
        {
            Add(share, point, way, CollisionType.PLAYER_SELF, boat);
        }
        else
        {
            Add(share, point, way, CollisionType.PLAYER_OTHERS, boat);
            Add(share, point, way, CollisionType.PLAYER_NOT_SELF, boat);
            if (isSameTeam)
                Add(share, point, way, CollisionType.PLAYER_TEAMMATES, boat);
        }
        Add(share, point, way, isSameTeam ? CollisionType.PLAYER_TEAM : CollisionType.PLAYER_ENEMY, boat);
    }

    /// <summary>The share of a frame's path at which a shot hits a ship; null if it doesn't.</summary>
    private static float? HitShare(ProjectileRow shot, Vector3 from, Vector3 to, Boat boat, uint frame) =>
        ShotHits.FindShipHit(shot, from, to, boat.GetState(BattleClock.MakeFrame(frame).Time), boat.HitBox, SubdivisionWater.Instance?.Field, Frame.FramesToSecondsWrapped(frame));

    /// <summary>Hides it and ends its effects. Smoke and foam that exist already fade first.</summary>
    public void Remove()
    {
        if (HasBeenRemoved)
            return;
        HasBeenRemoved = true;
        foreach (var renderer in m_projectile.GetAllInChildren<Renderer>(true))
        {
            if (renderer is not Particles)
                renderer.Enabled = false;
        }
        (m_projectile.Get<EffectBehaviour>() ?? m_projectile.AddComponent<EffectBehaviour>()).Stop();
    }
}
