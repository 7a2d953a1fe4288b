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
/// A shell, torpedo, mine or whatever else a skill puts into the world. It follows its skill's curve: whole simulation frames
/// for what it hits, everything between for the eye. What a hit means is its skill's affair.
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

    /// <param name="Time">For the order within one step: its share, but for terrain and shields the distance.</param>
    public readonly record struct Collision(float Time, Vector3 Point, Vector3 Normal, CollisionType Type, Boat? Boat, Projectile? Projectile)
    {
        public static readonly Comparison<Collision> Comparison = (a, b) => a.Time < b.Time ? -1 : a.Time > b.Time ? 1 : 0;
    }

    // Outside of this a shot is lost.
    private const float KillThresholdYn = -100;
    private const float KillThresholdYp = 100;
    private const float KillThresholdXz = 200;

    /// <summary>Later collisions belong to the next step.</summary>
    private const float LatestCollision = 1.5f;
    private const float Nothing = 1e-5f;

    public const int TerrainMask = Layers.Terrain;
    public const int ShipMask = 1 << Layers.Ships;
    public const int ShieldMask = 1 << Layers.Shield;
    public const int CollisionMask = TerrainMask | ShipMask | ShieldMask;

    /// <summary>What is seen of it.</summary>
    [Bound] private SceneObject m_projectile = null!;
    [Bound] private bool m_alingToVelocityDirection;
    [Bound] private bool m_playFlyBySfx;
    [Bound] private string? m_flyBySfxEvent;
    [Bound] private float m_flyBySfxPlayDistance = 10;

    /// <summary>It runs along the waves.</summary>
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

    /// <summary>The number of its activation, the client's or the server's; -1 for none.</summary>
    public int ActivationSequence { get; set; } = -1;

    public bool IsServerActivationSequence { get; set; }

    /// <summary>From where it began to where it is, straight.</summary>
    public float Distance { get; private set; }

    /// <summary>Seconds since it began.</summary>
    public float Time => SyncedTime.FrameFixedNow - m_initialFrame.Time;

    public Vector3 Velocity => m_skill.CalculateProjectileVelocity(Time, m_initialVelocity);

    /// <summary>Nothing but its smoke is left.</summary>
    public bool HasBeenRemoved { get; private set; }

    /// <summary>The part that flies.</summary>
    public SceneObject Visible => m_projectile;

    public ProjectileRow GetProjectileData() => m_projectileData;

    internal uint StartFrame => m_initialFrame.Id;

    /// <summary>The server began it in another frame.</summary>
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
        // Where others' shots run isn't known as well as where the own ones do.
        if (m_isWaterFollower && player.ID != PlayedMap.PlayerID && row.Type != ProjectileType.Type.MINE)
        {
            m_visual = m_canonical;
            m_pred = new PredictorUtility();
            m_pred.AddState(m_canonical, BattleClock.Frame, false, SyncedTime.FrameFixedNow);
        }
        Align(0);
    }

    private Vector3 OnWater(Vector3 place, uint frame) =>
        m_isWaterFollower && SubdivisionWater.Instance is { } water ? place with { Y = water.HeightAccurate(place.X, place.Z, Frame.FramesToSecondsWrapped(frame)) } : place;

    public Vector3 GetPositionFrameAccurate(uint frame) =>
        OnWater(PositionAfter(Frame.FramesToSeconds(frame - m_initialFrame.Id)), frame);

    /// <summary>It goes no farther than where it ends.</summary>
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
            // Trail, smoke and marks end by themselves.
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

    /// <summary>A shot is seen to hit an enemy.</summary>
    internal static event Action<Projectile, Boat>? SeenToHit;

    private void Dispatch(in Collision collision)
    {
        if (collision is { Type: CollisionType.PLAYER_ENEMY, Boat: { Dead: false } enemy })
            SeenToHit?.Invoke(this, enemy);
        // Flotsam doesn't mind wrecks.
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
        if (player.ActiveBoat is not { MeshRoot: not null } boat || !boat.Object.ActiveInScene || Meets(m_projectileData, from, to, boat, frame) is not { } share)
            return;
        var point = Vector3.Lerp(from, to, share);
        var way = (to - from).Length() > Nothing ? Vector3.Normalize(to - from) : Vector3.Zero;
        var mates = player.Team == Player.Team;
        if (player == Player)
        {
            Add(share, point, way, CollisionType.PLAYER_SELF, boat);
        }
        else
        {
            Add(share, point, way, CollisionType.PLAYER_OTHERS, boat);
            Add(share, point, way, CollisionType.PLAYER_NOT_SELF, boat);
            if (mates)
                Add(share, point, way, CollisionType.PLAYER_TEAMMATES, boat);
        }
        Add(share, point, way, mates ? CollisionType.PLAYER_TEAM : CollisionType.PLAYER_ENEMY, boat);
    }

    /// <summary>The share of a frame's way at which a shot meets a ship where she is then, or will be.</summary>
    private static float? Meets(ProjectileRow shot, Vector3 from, Vector3 to, Boat boat, uint frame) =>
        ShotHits.FindShipHit(shot, from, to, boat.GetState(BattleClock.MakeFrame(frame).Time), boat.HitBox, SubdivisionWater.Instance?.Field, Frame.FramesToSecondsWrapped(frame));

    /// <summary>Takes it out of the world; smoke and foam that are there may fade.</summary>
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
