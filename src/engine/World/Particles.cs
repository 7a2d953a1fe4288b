/*
 * Simulates and draws particles that face the camera, kept in one array whose first m_count
 * entries are alive. While enabled, the system is in ParticleSystems.All, which calls Step: this
 * lets StepSource emit what is due, then ages and moves the particles and drops those that have
 * ended. Emit asks Begin for a start by shape and stores it either in world space or relative to
 * the transform, and in the second case Paint applies the transform. Paint orders and colours the
 * particles, and Place writes four corners for each into space taken from QuadBatch. Emission over
 * time needs Play first, whereas Emit also works while stopped.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>A particle system: emits small pictures that face the camera. The living particles can be read and changed at any time.</summary>
public sealed class Particles : Renderer
{
    /// <summary>Particles nearer to the camera than this are invisible; up to twice this distance they fade in.</summary>
    private const float FadeDistance = 1.2f;

    /// <summary>
    /// Scratch space for Paint, shared by all systems. Its contents count only within one Paint
    /// call, and both arrays are replaced together so that their lengths stay equal.
    /// </summary>
    private static double[] s_depths = new double[256];
    private static int[] s_sorted = new int[256];

    [Bound] private float m_rate = 10;

    /// <summary>How many particles it emits for each unit that it moves, in addition to the rate, so that a fast source leaves no gaps.</summary>
    [Bound] private float m_perUnit;
    [Bound] private int m_burst;
    /// <summary>
    /// The length of a cycle in seconds. At its end the system starts a new cycle or, if it doesn't
    /// loop, stops emitting.
    /// </summary>
    [Bound] private float m_duration = 1;
    [Bound] private bool m_loops = true;
    [Bound] private float m_delay;
    [Bound] private Vector2 m_life = Vector2.One;
    [Bound] private Vector2 m_speed = Vector2.One;
    [Bound] private Vector2 m_size = new(0.2f);
    [Bound] private Vector2 m_spin;
    [Bound] private bool m_turned = true;
    [Bound] private List<ColourKey> m_colours = [];
    /// <summary>
    /// Keys for Grown: X is the age from 0 to 1, Y the factor for the size. They must be in
    /// ascending order of X.
    /// </summary>
    [Bound] private List<Vector2> m_sizes = [];
    [Bound] private Colour m_colour = Colour.White;
    [Bound] private ParticleShape m_shape;
    [Bound] private float m_radius;
    [Bound] private Vector3 m_box = Vector3.One;
    /// <summary>
    /// The largest angle from the forward axis, in degrees, so 15 gives a cone that is 30 degrees
    /// wide.
    /// </summary>
    [Bound] private float m_spread = 15;
    [Bound] private Vector3 m_gravity;
    [Bound] private float m_drag;
    [Bound] private int m_maxCount = 200;
    /// <summary>
    /// Decides the space in which positions and velocities are stored. If true, living particles
    /// stay behind when the object moves; if false, they move with it.
    /// </summary>
    [Bound] private bool m_inWorld = true;
    [Bound] private bool m_adds;
    [Bound] private bool m_plays = true;
    [Bound] private float m_stretch;
    [Bound] private bool m_stands;

    /// <summary>How far particles are moved towards the camera when drawn, at the same apparent size, so that the water doesn't cut off those around a ship.</summary>
    [Bound] private float m_nearer;
    /// <summary>
    /// If true, a particle ends at the first plane it hits; otherwise it bounces off.
    /// </summary>
    [Bound] private bool m_hitEnds = true;
    [Bound] private bool m_realTime;
    [Bound] private string m_look = "glow";
    [Bound] private Sprite? m_sprite;
    private Particle[] m_live = [];
    private int m_count;
    /// <summary>
    /// m_time is the time within the cycle, negative during the delay. m_due is the fraction of a
    /// particle still owed from earlier steps.
    /// </summary>
    private float m_time, m_due;
    private Vector3 m_place;
    private Random? m_random;

    /// <summary>How many particles it emits per second.</summary>
    public float Rate { get => m_rate; set => m_rate = value; }

    /// <summary>How many particles it emits at once at the beginning of each cycle.</summary>
    public int Burst { get => m_burst; set => m_burst = value; }

    public bool Loops { get => m_loops; set => m_loops = value; }

    /// <summary>The shortest and the longest life of a particle, in seconds.</summary>
    public Vector2 Life { get => m_life; set => m_life = value; }

    public Vector2 Speed { get => m_speed; set => m_speed = value; }

    public Vector2 Size { get => m_size; set => m_size = value; }

    /// <summary>The colour of new particles.</summary>
    public Colour StartColour { get => m_colour; set => m_colour = value; }

    /// <summary>A colour gradient over each particle's life, which is multiplied with its start colour. It can be changed at any time.</summary>
    public List<ColourKey> Colours => m_colours;

    public Vector3 Gravity { get => m_gravity; set => m_gravity = value; }

    public ParticleShape Shape { get => m_shape; set => m_shape = value; }

    /// <summary>The mesh from which particles start, for <see cref="ParticleShape.Mesh"/>.</summary>
    public Mesh? Source { get; set; }

    public Sprite? Sprite { get => m_sprite; set => m_sprite = value; }

    /// <summary>The name of a picture in <see cref="EffectPictures"/>, used if there is no sprite.</summary>
    public string Look { get => m_look; set => m_look = value; }

    public int MaxCount { get => m_maxCount; set => m_maxCount = value; }

    /// <summary>Planes that particles hit when they cross them from above, in the direction of their transform's up.</summary>
    public List<Transform> Planes { get; } = [];

    public bool IsPlaying { get; private set; }

    /// <summary>Whether it still emits particles or some are still alive.</summary>
    public bool IsAlive => m_count > 0 || IsPlaying;

    public int Count => m_count;

    /// <summary>The living particles, which can be changed.</summary>
    public Span<Particle> Live => m_live.AsSpan(0, m_count);

    /// <summary>
    /// Restarts the cycle but keeps the particles that are still alive. With a delay, the first
    /// burst is left to StepSource, which emits it when m_time reaches 0.
    /// </summary>
    public void Play()
    {
        IsPlaying = true;
        m_time = -m_delay;
        m_due = 0;
        m_place = Transform.Position;
        if (m_delay <= 0)
            Emit(m_burst);
    }

    /// <summary>Stops emitting. Living particles go on to their end, unless <paramref name="clear"/> is true.</summary>
    public void Stop(bool clear = false)
    {
        IsPlaying = false;
        if (clear)
            m_count = 0;
    }

    /// <summary>Emits so many particles at once.</summary>
    public void Emit(int count)
    {
        // Particles kept relative to the transform start unscaled here, because Paint applies the
        // whole matrix later. Applying it in both places would move them twice.
        var world = m_inWorld || OnCanvas ? Transform.WorldMatrix : Matrix4x4.Identity;
        var scale = m_inWorld || OnCanvas ? Transform.WorldScale.X : 1;
        // Once m_maxCount are alive, the rest of the request is dropped, not postponed.
        for (var i = 0; i < count && m_count < m_maxCount; i++)
        {
            var (at, direction) = Begin();
            var life = Between(m_life);
            Add(new Particle
            {
                Position = Vector3.Transform(at, world),
                Velocity = Vector3.TransformNormal(direction, world) * Between(m_speed),
                Life = life,
                StartLife = life,
                Size = Between(m_size) * scale,
                Angle = m_turned ? Next() * MathF.Tau : 0,
                Spin = Between(m_spin),
                Colour = m_colour,
                Cell = Random.Next(1 << 16),
            });
        }
    }

    /// <summary>
    /// Created on first use with a seed from WakeIndex, so the same index gives the same sequence.
    /// Adding or reordering draws changes the look of all later particles.
    /// </summary>
    private Random Random => m_random ??= new Random(WakeIndex + 1);

    private float Next() => Random.NextSingle();

    /// <summary>
    /// Linear between X and Y: the range (1, 3) with a draw of 0.25 gives 1.5. Equal ends give a
    /// constant, but still use up a draw.
    /// </summary>
    private float Between(Vector2 range) => range.X + (range.Y - range.X) * Next();

    private (Vector3 At, Vector3 Direction) Begin()
    {
        var turn = Next() * MathF.Tau;
        var around = new Vector3(MathF.Cos(turn), MathF.Sin(turn), 0);
        switch (m_shape)
        {
            case ParticleShape.Ball:
                // An even height between -1 and 1, with the matching circle radius, spreads
                // directions evenly over the ball's surface. Even angles would crowd them at the
                // poles.
                var up = Next() * 2 - 1;
                var flat = MathF.Sqrt(1 - up * up);
                var out3 = new Vector3(around.X * flat, up, around.Y * flat);
                // The cube root fills the volume evenly: half the radius holds an eighth of the
                // volume, and a draw of 0.125 gives just 0.5.
                return (out3 * (m_radius * MathF.Cbrt(Next())), out3);
            case ParticleShape.Ring:
                var ring = new Vector3(around.X, 0, around.Y);
                return (ring * m_radius, ring);
            case ParticleShape.Box:
                return ((new Vector3(Next(), Next(), Next()) - new Vector3(0.5f)) * m_box, Vector3.UnitZ);
            // Without a mesh, or with one that has no corners, this case doesn't match and the
            // cone below is used.
            case ParticleShape.Mesh when Source is { CornerCount: > 0 } mesh:
                // Picks a corner, not a point on a face, so finely divided parts of the mesh emit
                // more. Corners without a normal send their particle up.
                var corner = Random.Next(mesh.CornerCount);
                return (mesh.Positions[corner], corner < mesh.Normals.Length ? mesh.Normals[corner] : Vector3.UnitY);
            default:
                // The square roots keep the middle from being crowded, since area grows with the
                // square of the distance. With a spread of 15, a draw of 0.25 leans by 7.5
                // degrees.
                var lean = m_spread * MathF.PI / 180 * MathF.Sqrt(Next());
                return (around * (m_radius * MathF.Sqrt(Next())), around * MathF.Sin(lean) + Vector3.UnitZ * MathF.Cos(lean));
        }
    }

    private void Add(in Particle particle)
    {
        // Capacity goes 16, 32, 64 and so on. Growing replaces the array, so a span taken from
        // Live before it still refers to the old one.
        if (m_count == m_live.Length)
            Array.Resize(ref m_live, Math.Max(16, m_live.Length * 2));
        m_live[m_count++] = particle;
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        m_count = 0;
        ParticleSystems.All.Add(this);
        if (m_plays)
            Play();
    }

    protected internal override void OnDisable()
    {
        base.OnDisable();
        ParticleSystems.All.Remove(this);
        Stop(true);
    }

    internal void Step()
    {
        // In a step without time nothing moves or is emitted. Systems on real time go by RealDelta
        // instead.
        var seconds = m_realTime ? GameTime.RealDelta : GameTime.Delta;
        if (seconds <= 0)
            return;
        if (IsPlaying)
            StepSource(seconds);
        // Exponential drag gives the same slowing however the time is divided into steps: with a
        // drag of 1, about 37% of the speed is left after a second.
        var slower = MathF.Exp(-m_drag * seconds);
        var kept = 0;
        for (var i = 0; i < m_count; i++)
        {
            ref var p = ref m_live[i];
            p.Life -= seconds;
            if (p.Life <= 0)
                continue;
            p.Velocity = (p.Velocity + m_gravity * seconds) * slower;
            var from = p.Position;
            p.Position += p.Velocity * seconds;
            p.Angle += p.Spin * seconds;
            if (Planes.Count > 0 && Hits(ref p, from) && m_hitEnds)
                continue;
            // Closes the gaps left by ended particles while keeping their order. kept never
            // exceeds i, so no particle is overwritten before it has been handled.
            m_live[kept++] = p;
        }
        m_count = kept;
    }

    private void StepSource(float seconds)
    {
        var before = m_time;
        m_time += seconds;
        if (m_time < 0)
            return;
        // The delay ended in this step, so the burst that Play held back is due now.
        if (before < 0)
            Emit(m_burst);
        if (m_time >= m_duration)
        {
            if (!m_loops)
            {
                IsPlaying = false;
                return;
            }
            // Keeps the overshoot so that cycles don't drift: with a duration of 1, a time of 1.05
            // goes on at 0.05. A step that spans several cycles still gives one burst here.
            m_time = m_duration > 0 ? m_time % m_duration : 0;
            Emit(m_burst);
        }
        m_due += m_rate * seconds;
        if (m_perUnit > 0)
        {
            // A source that has jumped to another place must not fill the whole way.
            m_due += m_perUnit * MathF.Min(Vector3.Distance(m_place, Transform.Position), 1);
            m_place = Transform.Position;
        }
        // Only whole particles are emitted and the fraction is carried over. At a rate of 10 and
        // steps of 0.016 s, each adds 0.16, so the seventh reaches 1.12, emits one and keeps 0.12.
        var whole = (int)m_due;
        m_due -= whole;
        Emit(whole);
    }

    /// <summary>
    /// Tests the step's path against the planes, which have no edges, and handles only the first
    /// match in list order. On a hit it moves the particle to the crossing point and reflects its
    /// velocity at half speed.
    /// </summary>
    private bool Hits(ref Particle particle, Vector3 from)
    {
        foreach (var plane in Planes)
        {
            if (!plane.IsAlive())
                continue;
            var (at, up) = (plane.Position, plane.Up);
            var (before, after) = (Vector3.Dot(from - at, up), Vector3.Dot(particle.Position - at, up));
            // Only a crossing from above, or from the plane itself, to below counts. This also
            // makes before - after greater than 0, so the division below is valid: heights of 0.3
            // and -0.1 give a share of 0.75.
            if (before < 0 || after >= 0)
                continue;
            var point = Vector3.Lerp(from, particle.Position, before / (before - after));
            NotifyHit(Object, point);
            // The check keeps handlers from being told twice when the plane belongs to this
            // system's own object.
            if (plane.Object != Object)
                NotifyHit(plane.Object, point);
            particle.Position = point;
            particle.Velocity = Vector3.Reflect(particle.Velocity, up) * 0.5f;
            return true;
        }
        return false;
    }

    private void NotifyHit(SceneObject o, Vector3 point)
    {
        foreach (var who in o.GetAll<IParticlesHit>())
        {
            // An exception is logged for its handler, so the others are still told and the step
            // goes on.
            try { who.OnParticleHit(this, point); }
            catch (Exception e) { Log.Exception(e, who); }
        }
    }

    /// <summary>
    /// Sharing one material lets QuadBatch join consecutive systems that also have the same
    /// texture, values and view.
    /// </summary>
    private protected override Material DefaultMaterial() => QuadBatch.Flat;

    internal override bool IsBatched => true;

    public override Bounds WorldBounds
    {
        get
        {
            if (m_count == 0)
                return new Bounds(Transform.Position, Transform.Position);
            var bounds = Bounds.Empty;
            var largest = 0f;
            foreach (ref var p in Live)
            {
                bounds = bounds.With(p.Position);
                largest = Math.Max(largest, p.Size);
            }
            // Positions are only the middles of the pictures, so the box is widened by twice the
            // largest size to make room for their extent and growth.
            bounds = new Bounds(bounds.Min - new Vector3(largest * 2), bounds.Max + new Vector3(largest * 2));
            return m_inWorld ? bounds : bounds.Transformed(Transform.WorldMatrix);
        }
    }

    /// <summary>
    /// Interpolates the size factor between neighbouring keys and holds the first and last values
    /// outside them. With keys (0, 1) and (0.5, 3), an age of 0.25 gives 2. Without keys the size
    /// stays as it is.
    /// </summary>
    private float Grown(float age)
    {
        if (m_sizes.Count == 0)
            return 1;
        if (age <= m_sizes[0].X)
            return m_sizes[0].Y;
        for (var i = 1; i < m_sizes.Count; i++)
        {
            if (age <= m_sizes[i].X)
                return m_sizes[i - 1].Y + (m_sizes[i].Y - m_sizes[i - 1].Y) * (age - m_sizes[i - 1].X) / Math.Max(1e-6f, m_sizes[i].X - m_sizes[i - 1].X);
        }
        return m_sizes[^1].Y;
    }

    internal override void Paint(in DrawView view)
    {
        if (m_count == 0)
            return;
        if (s_sorted.Length < m_count)
            (s_sorted, s_depths) = (new int[m_count * 2], new double[m_count * 2]);
        var world = m_inWorld || OnCanvas ? Matrix4x4.Identity : Transform.WorldMatrix;
        var ahead = Vector3.Cross(view.Right, view.Up);
        for (var i = 0; i < m_count; i++)
        {
            s_sorted[i] = i;
            // Negated, so that the ascending sort puts the particles furthest along ahead first
            // and nearer ones are painted over them.
            s_depths[i] = -Vector3.Dot(m_live[i].Position, ahead);
        }
        // Adding colours gives the same sum in any order, so additive systems skip the sort, as do
        // views without a camera.
        if (!m_adds && view.Camera != null)
            Array.Sort(s_depths, s_sorted, 0, m_count);
        Texture? texture = null;
        Rect part = default;
        var cells = m_sprite == null ? EffectPictures.Cells(m_look) : 0;
        if (m_sprite != null)
            (texture, part) = m_sprite.PictureFor(new Vector2(64));
        else
            texture = EffectPictures.Texture;
        // The space is valid only until the next Take, so the loop below must fill all of it, four
        // corners for each particle.
        var corners = QuadBatch.Take(m_count * 4, texture, Used, OwnValues, view.ViewProjection);
        for (var i = 0; i < m_count; i++)
        {
            ref var p = ref m_live[s_sorted[i]];
            if (m_sprite == null)
                part = EffectPictures.Get(m_look, p.Cell % cells).Part;
            var colour = p.Colour * ColourKey.Sample(m_colours, p.Age);
            var place = Vector3.Transform(p.Position, world);
            // Particles close to the camera fade, since they would cover the whole picture.
            var seen = view.Camera == null ? 1 : Math.Clamp((Vector3.Distance(place, view.Eye) - FadeDistance) / FadeDistance, 0, 1);
            var paint = (colour with { A = colour.A * view.Opacity * seen }).Premultiplied;
            // Clears the alpha byte but keeps the colour, which is already multiplied by alpha.
            // With premultiplied blending this adds light without dimming what is behind.
            if (m_adds)
                paint &= 0xFFFFFF;
            Place(corners.Slice(i * 4, 4), p, place, p.Size * Grown(p.Age) / 2, view, paint, part);
        }
    }

    private void Place(Span<Vertex> corners, in Particle p, Vector3 middle, float half, in DrawView view, uint paint, Rect part)
    {
        if (m_nearer > 0)
        {
            // Moving by a share of the distance and shrinking by the same share keeps the apparent
            // size: with m_nearer 2 at distance 10, the share is 0.2, so it is drawn at distance 8
            // and 0.8 of its size. The limit of 0.5 keeps it from going more than halfway to the
            // eye.
            var share = MathF.Min(m_nearer / MathF.Max(Vector3.Distance(view.Eye, middle), 0.01f), 0.5f);
            middle = Vector3.Lerp(middle, view.Eye, share);
            half *= 1 - share;
        }
        var (sin, cos) = MathF.SinCos(p.Angle);
        var right = (view.Right * cos + view.Up * sin) * half;
        var up = (view.Up * cos - view.Right * sin) * half;
        if (m_stretch > 0 && p.Velocity.LengthSquared() > 1e-6f)
        {
            // Sparks and drops are stretched along their direction.
            var way = Vector3.Normalize(p.Velocity);
            // At right angles to both the flight and the line of sight, so the strip shows its
            // full width. When flying straight at the eye this vector vanishes, and the view's
            // right is used instead.
            right = Vector3.Cross(way, view.Eye - middle);
            right = right.LengthSquared() > 1e-9f ? Vector3.Normalize(right) * half : view.Right * half;
            // Adds half the stretch at each end: a half size of 0.1, m_stretch 0.05 and speed 10
            // give 0.35. This replaces the turned axes, so the angle has no effect here.
            up = way * (half + m_stretch * p.Velocity.Length() / 2);
        }
        // Raises the picture by half its height, so its lower edge, not its middle, is at the
        // particle's position.
        if (m_stands)
            middle += up;
        // The corners go round the rectangle from the lower left. The picture's Y runs downwards,
        // so the lower corners take Max.Y.
        corners[0] = new Vertex(middle - right - up, paint, new Vector2(part.Min.X, part.Max.Y));
        corners[1] = new Vertex(middle - right + up, paint, part.Min);
        corners[2] = new Vertex(middle + right + up, paint, new Vector2(part.Max.X, part.Min.Y));
        corners[3] = new Vertex(middle + right - up, paint, part.Max);
    }
}
