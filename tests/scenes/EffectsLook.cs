/*
 * Lays out the effects in a grid over the sea, each with a label, and starts them together several
 * times. Show builds the world, the labels and the camera once; Spawn replaces the effects in
 * m_effects and runs again as a step. Close needs the world that Show made, and gives the ground
 * back.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>All effects at once over a calm sea, each under its name.</summary>
public sealed class EffectsLook : TestScene
{
    /// <summary>
    /// Exactly one slash leaves out subfolders; 8 is the length of "effects/".
    /// </summary>
    private static readonly string[] s_names = [.. Templates.AllPaths().Where(p => p.StartsWith("effects/") && p.Count(c => c == '/') == 1 && p != "effects/reward").Select(p => p[8..]).Order()];

    private readonly List<SceneObject> m_effects = [];
    private SceneObject m_world = null!;
    private SceneObject? m_ground;

    internal override void Close()
    {
        m_world.Destroy();
        if (m_ground != null)
            m_ground.Active = true;
        base.Close();
    }

    protected override void Show()
    {
        m_ground = Engine.Scenes.FindNamed("Ground");
        if (m_ground != null)
            m_ground.Active = false;
        m_world = SceneObject.Create("World");
        void Add<T>(string name) where T : Component, new() => SceneObject.Create(name, m_world).AddComponent<T>();
        Add<SeaSurface>("Sea");
        Add<Sky>("Sky");
        Add<Camera>("Camera");
        var camera = m_world.Find("Camera")!;
        camera.Transform.Position = new Vector3(0, 13, -17.5f);
        camera.Transform.LocalAngles = new Vector3(36, 0, 0);
        for (var i = 0; i < s_names.Length; i++)
        {
            var label = SceneObject.Create(s_names[i], m_world);
            // Nearer the camera than its effect, and tilted by the camera's own 36 degrees so that
            // it faces it.
            label.Transform.Position = Place(i) + new Vector3(0, 0.5f, -1.1f);
            label.Transform.LocalAngles = new Vector3(36, 0, 0);
            label.AddComponent<TextRenderer>(t => (t.Text, t.Size) = (s_names[i], 0.42f));
        }
        Spawn();
        Then("Burst", () => { }, 0.12f);
        Then("Again", Spawn, 0.45f);
        Then("After a while", Spawn, 1.5f);
        // Holds if at least one effect of the last Spawn is no longer alive.
        Then("What ends has ended", () => Assert.Contains(m_effects, e => !e.IsAlive()), 3);
    }

    /// <summary>
    /// Seven to a row, centred on x = 0: index 0 lands at (-9.9, 0, -3), and 7 begins the next row
    /// at (-9.9, 0, 1.2).
    /// </summary>
    private static Vector3 Place(int i) => new((i % 7 - 3) * 3.3f, 0, i / 7 * 4.2f - 3);

    private void Spawn()
    {
        foreach (var effect in m_effects.Where(e => e.IsAlive()))
            effect.Destroy();
        m_effects.Clear();
        for (var i = 0; i < s_names.Length; i++)
            m_effects.Add(Effects.Spawn(s_names[i], Place(i) + new Vector3(0, 0.3f, 0), null, m_world)!);
    }
}
