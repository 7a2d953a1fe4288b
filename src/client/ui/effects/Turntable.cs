using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Shows a model on a canvas: it turns slowly, and the player can drag it round. The model stands far from the world and is drawn by a camera of its own.</summary>
public sealed class Turntable : Behaviour, IBeginDrag, IDrag, IEndDrag
{
    private const float SecondsPerTurn = 14, FieldOfView = 26, DegreesPerScreen = 300;
    private const float StandTop = 0.125f, StandRoom = 1.02f, StandReach = 1.06f, MostHeight = 1.25f;

    private static int s_count;

    [Bound] private Picture m_picture = null!;
    [Bound] private float m_turn = 215;
    [Bound] private float m_height = 22;
    [Bound] private bool m_hasStand = true;
    [Bound] private bool m_turns = true;
    private SceneObject? m_thing, m_stage, m_turned;
    private Task<Bounds>? m_measured;
    private bool m_isHeld;

    /// <summary>Shows a model.</summary>
    /// <param name="model">The model's name; colours may follow after a space.</param>
    public void Show(string? model)
    {
        var words = (model ?? "").Split(' ', 2);
        var thing = new SceneObject("Thing");
        thing.AddComponent<ModelRenderer>(renderer => (renderer.Model, renderer.Colours) = (words[0], words.ElementAtOrDefault(1) ?? ""));
        Show(thing);
    }

    /// <summary>Shows an object that isn't in the scene yet.</summary>
    public void Show(SceneObject thing)
    {
        Clear();
        m_thing = thing;
        if (!Device.HasPicture)
            return;
        var parts = thing.GetAllInChildren<ModelRenderer>(true).Where(part => part.Model != "").Select(part => (part.Model, part.Colours, part.Transform.WorldMatrix)).ToList();
        // Coarse models lack whole parts, such as barrels. So the finest are built on another thread, and the thing appears when they are ready.
        m_measured = Task.Run(() => parts.Select(part =>
        {
            var mesh = ModelLibrary.Shared.Get(part.Model, ModelLevel.Picture, part.Colours);
            return new Bounds(mesh.Min, mesh.Max).Transformed(part.WorldMatrix);
        }).Aggregate(Bounds.Empty, (a, b) => a.With(b)));
    }

    private void Clear()
    {
        if (m_stage.IsAlive())
            m_stage.Destroy();
        m_stage = m_turned = m_thing = null;
        m_measured = null;
        m_picture.Texture = null;
    }

    protected override void OnEnable() => SetStageActive(true);

    protected override void OnDisable() => SetStageActive(false);

    /// <summary>Switches the model and its camera on or off, so that a hidden picture isn't drawn.</summary>
    private void SetStageActive(bool isOn)
    {
        m_isHeld = false;
        if (m_stage.IsAlive())
            m_stage.Active = isOn;
    }

    protected override void OnDestroy() => Clear();

    protected override void OnUpdate()
    {
        if (m_stage == null && m_thing != null && m_measured is { IsCompletedSuccessfully: true, Result: { IsEmpty: false } bounds })
            Build(m_thing, bounds);
        if (!m_isHeld && m_turns)
            Turn(GameTime.Delta * 360 / SecondsPerTurn);
    }

    private void Build(SceneObject thing, Bounds bounds)
    {
        m_stage = SceneObject.Create("Stage");
        m_stage.Transform.LocalPosition = new Vector3(++s_count % 8 * 12, 60, -120);
        m_turned = SceneObject.Create("Turned", m_stage);
        thing.SetParent(m_turned);
        var (reach, top) = Place(thing, bounds);
        m_stage.SetLayer(Layers.Stage, true);
        foreach (var renderer in m_stage.GetAllInChildren<ModelRenderer>(true))
            (renderer.Forced, renderer.IsFine) = (0, true);

        // The light comes from the upper left, wherever the sun stands.
        var sun = Engine.Light.ToSun;
        var yaw = MathF.Atan2(-sun.X, -sun.Z) * (180 / MathF.PI) + 38;
        var eye = SceneObject.Create("Eye", m_stage);
        eye.Transform.LocalAngles = new Vector3(m_height, yaw, 0);
        var half = MathF.Max(reach, top * 0.62f);
        eye.Transform.LocalPosition = new Vector3(0, top / 2, 0) - eye.Transform.Forward * (half / MathF.Tan(FieldOfView * MathF.PI / 360) + reach * 0.4f);
        var size = Math.Clamp((int)(Object.Rect.Height * (GetInParents<Canvas>()?.PixelsPerUnit ?? 1) * 2), 64, 1600);
        var texture = new RenderTexture(size, size) { Name = "turntable" };
        eye.AddComponent<Camera>(camera => (camera.FieldOfView, camera.Far, camera.Layers, camera.Background, camera.Target) = (FieldOfView, 100, 1 << Layers.Stage, Colour.Clear, texture));
        m_picture.Texture = texture;
        m_turned.Transform.LocalAngles = new Vector3(0, yaw + m_turn, 0);
    }

    /// <summary>Sets the thing on its stand, as large as that allows. Returns the radius and the height of the whole.</summary>
    private (float Reach, float Top) Place(SceneObject thing, Bounds bounds)
    {
        var half = bounds.Size / 2;
        var reach = MathF.Max(0.01f, new Vector2(half.X, half.Z).Length());
        if (!m_hasStand)
            return (reach, bounds.Max.Y);
        var scale = MathF.Min(StandRoom / reach, MostHeight / bounds.Size.Y);
        thing.Transform.LocalPosition = new Vector3(-bounds.Centre.X, -bounds.Min.Y, -bounds.Centre.Z) * scale + new Vector3(0, StandTop, 0);
        thing.Transform.LocalScale = new Vector3(scale);
        SceneObject.Create("Stand", m_turned).AddComponent<ModelRenderer>().Model = "stand";
        return (StandReach, StandTop + bounds.Size.Y * scale);
    }

    private void Turn(float degrees)
    {
        if (m_turned.IsAlive())
            m_turned.Transform.LocalAngles += new Vector3(0, degrees, 0);
    }

    public void OnBeginDrag(PointerEvent e) => m_isHeld = true;

    public void OnDrag(PointerEvent e) => Turn(-e.Delta.X / Device.ScreenHeight * DegreesPerScreen);

    public void OnEndDrag(PointerEvent e) => m_isHeld = false;
}
