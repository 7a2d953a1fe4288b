/*
 * Moves and paints one team's flag. Prepare places it, gives it its team and creates the
 * FlagIndicator that belongs to it. From then on the events of ArenaController switch its look
 * between standing and carried, while OnLateUpdate moves it behind AnchoredTo or, without a living
 * anchor, to TargetPosition. Both are set from outside, and the events don't change them.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>A team's flag in the world. It has a beam of light above it, or trails behind the ship that carries it.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class Flag : Behaviour, IFlag
{
    private const float MinDistance = 0.65f, SmoothTime = 0.15f, MaxSpeed = 25, MaxRotationSpeed = 1000;
    private const string CaptureEffect = "effects/FlagVanish";

    [Bound] private SceneObject m_modelRoot = null!;
    [Bound] private ModelRenderer m_flag = null!;
    [Bound] private LineRenderer m_beam = null!;
    [Bound] private Particles m_pilar = null!;
    [Bound] private Particles m_pilarGlow = null!;
    [Bound] private SceneObject m_particles = null!;
    [Bound] private SceneObject m_meshRoot = null!;
    [Bound] private float m_height = 2.2f;
    /// <summary>
    /// The velocities are state of the smoothing that MoveTowards carries from one step to the
    /// next.
    /// </summary>
    private Vector3 m_velocity;
    private float m_angularVelocity;
    private uint m_team;

    public Transform? AnchoredTo { get; set; }

    public Vector3 TargetPosition { get; set; }

    public SceneObject MeshRoot => m_meshRoot;

    public float Height => m_height;

    public uint Team => m_team;

    /// <summary>
    /// Compared anew at each call, since the player's team can change with the observed player;
    /// Paint runs again then.
    /// </summary>
    public bool IsOwn => m_team == PlayedMap.PlayerTeam;

    /// <summary>
    /// The team must be stored before Paint, which picks the colours by it. Position and target
    /// start out equal, so the flag rests until one of them changes. Without the HUD or the
    /// indicator's template the flag works, but has no sign. The sign gets its flag before it is
    /// attached and activated, because its updates read it.
    /// </summary>
    public void Prepare(float x, float z, uint team)
    {
        Transform.Position = TargetPosition = new Vector3(x, 0, z);
        m_team = team;
        ShowCarried(false);
        Paint();
        if (PlayerIndicators.Instance is not { } signs || ResourcesCache.Load<SceneObject>("FlagIndicator")?.CopyDetached() is not { } made)
            return;
        made.Require<FlagIndicator>().Prepare(this);
        made.SetParent(signs.Object);
        made.Active = true;
    }

    private void ShowCarried(bool carried)
    {
        m_beam.Object.Active = !carried;
        m_particles.Active = carried;
    }

    private void Paint()
    {
        var colour = IsOwn ? ZorthColors.friendly : ZorthColors.enemy;
        m_flag.Team = IsOwn ? ModelRenderer.OwnTeam : ModelRenderer.OtherTeam;
        m_beam.Colours.Clear();
        m_beam.Colours.AddRange([new ColourKey(0, colour with { A = 0.55f }), new ColourKey(1, colour with { A = 0 })]);
        (m_pilar.StartColour, m_pilarGlow.StartColour) = (colour, colour with { A = 0.2f });
        m_beam.Points.Clear();
        m_beam.Points.AddRange([Vector3.Zero, new Vector3(0, 9, 0)]);
    }

    protected override void OnEnable()
    {
        this.Listen(PlayedMap.OnObservedTeamChanged, Paint);
        this.Listen(ArenaController.PlayerHasFlag, OnTaken);
        this.Listen(ArenaController.PlayerLostFlag, OnLost);
        this.Listen(ArenaController.PlayerCapturedFlag, OnHome);
        this.Listen(ArenaController.PlayerReturnedFlag, OnHome);
    }

    /// <summary>
    /// The events are sent for the flags of both teams, so each handler compares the team with its
    /// own first.
    /// </summary>
    private void OnTaken(uint player, uint team)
    {
        if (team == m_team)
            ShowCarried(true);
    }

    private void OnLost(uint player, uint team)
    {
        if (team == m_team)
            ShowCarried(false);
    }

    /// <summary>
    /// Serves both the capture and the return of the flag. It plays the effect where the flag is at
    /// that moment.
    /// </summary>
    private void OnHome(uint player, uint team)
    {
        if (team == m_team)
            ShowVanishEffect();
    }

    protected override void OnLateUpdate()
    {
        // Distances are measured on the plane, so that waves don't count as a way to go.
        var place = Transform.Position with { Y = 0 };
        if (AnchoredTo is { } anchor && anchor.IsAlive())
        {
            var from = anchor.Position with { Y = 0 };
            var way = place - from;
            // The target lies a little inside the limit, at 0.6175 from the anchor, so the flag
            // can come to rest instead of chasing the limit itself. Nearer than 0.65 it stays
            // where it is, which also keeps Normalize from getting a zero vector.
            if (way.Length() > MinDistance)
                MoveTowards(from + Vector3.Normalize(way) * (MinDistance * 0.95f));
        }
        else if (Vector3.Distance(place, TargetPosition) > 0.05f)
        {
            MoveTowards(TargetPosition);
        }
        // Only the mesh rides on the waves; the flag's own position stays at height 0 for the
        // distances above.
        m_meshRoot.Transform.LocalPosition = new Vector3(0, SubdivisionWater.Instance?.Height(place.X, place.Z) ?? 0, 0);
    }

    public void MoveTowards(Vector3 target)
    {
        var old = Transform.Position;
        Transform.Position = SmoothDamp.Step(old, target, ref m_velocity, SmoothTime, GameTime.Delta, MaxSpeed);
        var (forward, way) = (m_modelRoot.Transform.Forward, target - old);
        // The angle in degrees by which the model must still turn to face its way, measured around
        // the vertical axis with 0 along Z.
        var error = Maths.WrapAngle(MathF.Atan2(way.X, way.Z) - MathF.Atan2(forward.X, forward.Z)) * 180 / MathF.PI;
        var left = SmoothDamp.StepAngle(error, 0, ref m_angularVelocity, SmoothTime, GameTime.Delta, MaxRotationSpeed);
        // StepAngle returns what is left of the error after this step, so the model turns by the
        // difference: with an error of 30 and 24 left, by 6 degrees.
        m_modelRoot.Transform.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitY, (error - left) * MathF.PI / 180);
    }

    private void ShowVanishEffect()
    {
        if (ResourcesCache.Load<SceneObject>(CaptureEffect) is not { } template)
        {
            Log.Warning($"Effect visualization effects/{CaptureEffect} not found in assets!");
            return;
        }
        var made = template.CopyDetached();
        made.Transform.Position = m_flag.Transform.Position;
        foreach (var particles in made.GetAllInChildren<Particles>(true))
        {
            for (var i = 0; i < particles.Colours.Count; i++)
            {
                var key = particles.Colours[i];
                var c = key.Colour;
                // Swaps the channels round to tint the effect by side and keeps the alpha: (1,
                // 0.5, 0.2) becomes (0.5, 0.2, 1) for the own flag and (0.2, 1, 0.5) for the
                // other.
                particles.Colours[i] = key with { Colour = IsOwn ? new Colour(c.G, c.B, c.R, c.A) : new Colour(c.B, c.R, c.G, c.A) };
            }
        }
        Scenes.Add(made);
    }
}
