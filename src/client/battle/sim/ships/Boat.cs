using System.Numerics;
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Rules.Motion;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Sim;

/// <summary>Base class of the player's ship and those of others: it has the hull, the weapon, the hit points and a history of positions.</summary>
[UpdateOrder(UpdateOrders.Ships)]
public abstract class Boat : Behaviour
{
    /// <summary>A push forwards in one frame, as a share of the ship type's speed.</summary>
    public readonly record struct Impulse(Frame Frame, float Strength);

    private const float NoCharge = 1e-4f;

    private readonly CircularBuffer<Impulse> m_predictedImpulseHistory = new(512);
    private readonly CircularBuffer<PhysicsState> m_physHistory = new(60);
    private int? m_lodIndex;
    private bool m_lodNeedsToBeForced;
    private HitBox m_hitBox = new(new Vector3(0, 0.3f, 0), new Vector3(0.4f, 0.4f, 0.9f));

    /// <summary>The drawn hull, which moves with the waves, while the ship's own position stays at height 0.</summary>
    public SceneObject? MeshRoot { get; private set; }

    public InstanceController.Player Player { get; set; } = null!;

    public uint ObjectId { get; set; }

    public ShipRow ShipRow { get; private set; } = null!;

    /// <summary>The hit points; null until the server has sent them.</summary>
    public int? HP { get; set; }

    public bool Dead { get; private set; }

    /// <summary>Raised when the ship was sunk.</summary>
    public ZorthEvent OnSunk { get; } = new();

    public bool Visible { get; private set; } = true;

    /// <summary>The flag that the ship carries; null for none.</summary>
    public SceneObject? Flag { get; private set; }

    public float ChargeBackStored { get; private set; }

    public float ChargeBackCap { get; private set; }

    /// <summary>The id of the item whose weapon is on deck.</summary>
    public uint ActiveWeaponID { get; private set; }

    public Turret? CurrentTurret { get; private set; }

    public uint SkinId { get; private set; }

    /// <summary>Set if something still shows the hull. The ship's object then stays when the server removes the ship.</summary>
    public bool KeepMeshOnRemove { get; set; }

    public HitBox HitBox
    {
        get => m_hitBox;
        set
        {
            m_hitBox = value;
            Radius = value.Radius;
            Height = value.Extents.Y + value.Centre.Y;
            Bottom = value.Extents.Y - value.Centre.Y;
        }
    }

    public float Radius { get; private set; } = 0.9f;

    /// <summary>Top of the hit box above the ship's origin.</summary>
    public float Height { get; private set; } = 0.7f;

    /// <summary>Depth of the hit box below the ship's origin.</summary>
    public float Bottom { get; private set; } = 0.1f;

    /// <summary>Moves a ship of another player between the server's messages; null for the player's own, which is simulated.</summary>
    public virtual Predictor? Predictor => null;

    /// <summary>The latest simulated or received state.</summary>
    public abstract PhysicsState Canonical { get; }

    /// <summary>For developers: whether ships get random skins.</summary>
    public static bool DebugRandomizeSkins { get; set; }

    /// <summary>The state that is shown, which is predicted from <see cref="Canonical"/>.</summary>
    public abstract PhysicsState Predicted { get; }

    public void InitializeBoat(ShipRow row) => ShipRow = row;

    /// <summary>Replaces the drawn hull.</summary>
    public virtual void SetMeshRoot(SceneObject? model)
    {
        m_lodNeedsToBeForced = true;
        MeshRoot?.Destroy();
        MeshRoot = model;
        if (model == null)
            return;
        model.SetParent(Object);
        model.Transform.LocalPosition = Vector3.Zero;
        PutOnWater(model.Transform);
        Paint();
        Collider ??= MakeCollider();
        Collider.Centre = HitBox.Centre;
        Collider.Size = HitBox.Extents * 2;
    }

    /// <summary>The collider for raycasts, which has the size of the hit box.</summary>
    public BoxCollider? Collider { get; private set; }

    private BoxCollider MakeCollider()
    {
        var box = new SceneObject("Hitbox") { Layer = Layers.Ships };
        var collider = box.AddComponent<BoxCollider>();
        box.SetParent(Object);
        box.AddComponent<HullFollower>(follower => follower.Boat = this);
        return collider;
    }

    private static void PutOnWater(Transform hull)
    {
        var place = hull.Position;
        if (SubdivisionWater.Instance is { } water)
            hull.Position = place with { Y = water.Height(place.X, place.Z, SyncedTime.FrameFixedNow.SecondsWrapped) };
    }

    protected override void OnEnable()
    {
        m_lodNeedsToBeForced = true;
        this.Listen(PlayedMap.OnObservedTeamChanged, Paint);
        Paint();
    }

    protected sealed override void OnUpdate()
    {
        if (m_lodNeedsToBeForced && m_lodIndex is { } level)
        {
            MeshRoot?.ForceLODInAllChildren(level);
            m_lodNeedsToBeForced = false;
        }
        UpdateImpl();
        var state = Canonical;
        if (m_physHistory.Count == 0 || state.Time > m_physHistory[-1].Time)
            m_physHistory.Add(state);
    }

    protected abstract void UpdateImpl();

    /// <summary>The ship's state at a time: interpolated from the history, or extrapolated into the future.</summary>
    public PhysicsState GetState(SyncedTime time)
    {
        if (m_physHistory.Count == 0 || time > m_physHistory[-1].Time)
        {
            var now = Canonical;
            return now.After(time - now.Time);
        }
        for (var i = m_physHistory.Count - 1; i > 0; i--)
        {
            ref readonly var a = ref m_physHistory.At(i - 1);
            if (a.Time > time)
                continue;
            ref readonly var b = ref m_physHistory.At(i);
            var t = Math.Clamp((time - a.Time) / (b.Time - a.Time), 0, 1);
            return new PhysicsState
            {
                Position = a.Position + (b.Position - a.Position) * t,
                Orientation = Maths.LerpAngle(a.Orientation, b.Orientation, t),
            };
        }
        return m_physHistory[0];
    }

    /// <summary>Adds a push that this client expects from a skill before the server confirms it.</summary>
    public void AddPredictedImpulse(Frame frame, float strength) => m_predictedImpulseHistory.Add(new Impulse(frame, strength));

    public Impulse? PredictedImpulseForFrame(Frame frame)
    {
        // A binary search, since the buffer is sorted by frame. The first push of a frame counts.
        var (low, high) = (0, m_predictedImpulseHistory.Count);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (m_predictedImpulseHistory.At(middle).Frame < frame)
                low = middle + 1;
            else
                high = middle;
        }
        return low < m_predictedImpulseHistory.Count && m_predictedImpulseHistory.At(low).Frame == frame ? m_predictedImpulseHistory.At(low) : null;
    }

    /// <summary>The point at which others aim.</summary>
    public Vector3 TargetPos() => (MeshRoot?.Transform ?? Transform).ToWorld(new Vector3(0, 0.6f * Height, 0));

    /// <summary>Sinks the ship. The wreck stays at the server's position until the server removes it.</summary>
    public virtual void Kill(bool showExplosionEffect, Vector3 position, float orientation)
    {
        Dead = true;
        Object.Name += " (DEAD)";
        m_physHistory.Clear();
        ComeToRest(new PhysicsState { Position = position with { Y = 0 }, Orientation = orientation, TurretOrientation = orientation, Time = SyncedTime.FrameFixedNow });
        if (showExplosionEffect)
            Visuals.Show(ResourcesCache.Load<SceneObject>(ShipRow.DeathEffect), Transform.Position, Quaternion.Identity);
        SetMeshRoot(ResourcesCache.Load<SceneObject>(ShipRow.DeadPrefab)?.CopyDetached());
        OnSunk.Invoke();
    }

    /// <summary>Sets the final position of the wreck.</summary>
    protected virtual void ComeToRest(in PhysicsState place) => (Transform.Position, Transform.Rotation) = (place.Position, place.Rotation);

    /// <summary>Puts the weapon of an item on the ship's deck.</summary>
    public void ChangeWeapon(uint itemId)
    {
        ActiveWeaponID = itemId;
        m_lodNeedsToBeForced = true;
        RemoveWeapon();
        if (MeshRoot is { } hull)
            WeaponModel = ShipFigure.LoadWeapon(BaseItemRow.GetRow<ItemRow>(itemId)?.Prefab, hull);
        CurrentTurret = WeaponModel?.GetInChildren<Turret>(true);
        Paint();
    }

    public SceneObject? WeaponModel { get; private set; }

    public void RemoveWeapon()
    {
        WeaponModel?.Destroy();
        WeaponModel = null;
        CurrentTurret = null;
    }

    /// <summary>Colours the ship's model by its team, from the view of the player who is watched.</summary>
    private void Paint()
    {
        if (MeshRoot == null || Player == null!)
            return;
        foreach (var part in MeshRoot.GetAllInChildren<ModelRenderer>(true))
            part.Team = Player.Team == PlayedMap.PlayerTeam ? ModelRenderer.OwnTeam : ModelRenderer.OtherTeam;
    }

    /// <summary>Draws the ship always with one level of detail, also after its hull or weapon has changed.</summary>
    public void EnableLODForcing(int index)
    {
        m_lodIndex = index;
        m_lodNeedsToBeForced = true;
    }

    public void DisableLODForcing()
    {
        m_lodIndex = null;
        m_lodNeedsToBeForced = false;
        MeshRoot?.ForceLODInAllChildren(-1);
    }

    /// <summary>Applies a skin to the hull. Without an id, that is the one that this client's player has chosen for the type of ship.</summary>
    public void SetSkin(uint skinId = 0)
    {
        SkinId = skinId;
        if (MeshRoot?.GetInChildren<ShipSkinHelperComponent>(true) is not { } hull)
            return;
        hull.Initialize(ShipRow);
        if (DebugRandomizeSkins)
        {
            var skins = StaticData.ShipSkins.Where(row => row.ShipType == ShipRow.IDText).ToList();
            skinId = skins.Count > 0 ? skins[Chance.Dice.Next(skins.Count)].ID : skinId;
        }
        if ((skinId != 0 ? ShipSkinsUtils.GetShipSkinInfoById(skinId) : ShipSkinsUtils.GetAppliedSkinFromInventory(ShipRow.IDText)) is { } skin)
            hull.ApplySkin(skin.Texture);
        else
            hull.ResetToDefaultSkin();
    }

    /// <summary>Sets whether the player's team can see the ship. A ship that carries a flag is always shown.</summary>
    public void SetVisible(bool visible)
    {
        Visible = visible;
        Object.Active = Visible || Flag != null;
    }

    public void SetFlag(SceneObject? flag)
    {
        Flag = flag;
        Object.Active = Visible || Flag != null;
    }

    /// <summary>Changes the hit points, within 0 and the maximum, and shows the change over the ship.</summary>
    public virtual void AddHealth(int amount, bool crit, bool own, bool reflect, bool chargeBackReflect)
    {
        var maximum = (int)Player.HP;
        var before = HP ?? maximum;
        HP = Math.Clamp(before + amount, 0, Math.Max(maximum, 0));
        Get<IShipSign>()?.ShowHealthChange(HP.Value - before, crit, own, reflect, chargeBackReflect);
    }

    public void SetChargeBackStorage(float stored, float cap)
    {
        var isReleased = stored <= NoCharge && cap > NoCharge && ChargeBackStored > NoCharge;
        (ChargeBackStored, ChargeBackCap) = (stored, cap);
        if (isReleased && this == InstanceController.Instance?.CurrentPlayerBoat)
            Visuals.Show("effects/ChargeBack", Transform.Position, Vector3.UnitY)?.Get<ShipFollower>()?.Boat = this;
    }

    public void ClearChargeBackStorage() => SetChargeBackStorage(0, 0);
}
