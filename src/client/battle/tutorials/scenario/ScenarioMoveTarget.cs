/*
 * Raises Complete while the player's hull is less than m_radius from the ring's centre, leaving
 * height out. ScenarioController.Show calls Configure before it activates the object, because
 * OnEnable draws the mark with the radius set there.
 */
using System.Numerics;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Scenario;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>A prompt that asks the player to sail into a ring on the water.</summary>
public sealed class ScenarioMoveTarget : Behaviour, IScenarioTutorial
{
    [Bound] private float m_radius = 2.5f;
    [Bound] private Colour m_colour = Colour.White;
    private Decal? m_decal;

    public ZorthEvent Complete { get; } = new();

    public bool HideCombatHUD => false;

    /// <summary>Takes the position and the radius from the message.</summary>
    public void Configure(ShowTutorial message)
    {
        // Values after the third are ignored: [10, -4, 3] puts the ring at (10, 0, -4) with radius
        // 3. ScenarioController.Show catches the exception and reports the prompt as done.
        if (message.@params is not [var x, var z, var radius, ..])
            throw new FormatException("a ring needs a place and a radius");
        Transform.Position = new Vector3(x, 0, z);
        m_radius = radius;
    }

    protected override void OnEnable()
    {
        if (m_radius != 0)
            m_decal = TutorialMoveTarget.AddMark(Object, m_radius, m_colour);
    }

    protected override void OnUpdate()
    {
        // Unlike in TutorialMoveTarget, sailing past the ring doesn't count.
        if (InstanceController.Instance?.CurrentPlayerBoat is { } ship && Complete.HasListeners
            && (TutorialMoveTarget.HullPosition(ship) - Transform.Position).ToPlane().magnitude < m_radius)
            Complete.Invoke();
    }

    protected override void OnLateUpdate()
    {
        if (m_radius != 0)
            m_decal?.SetRadius(m_radius);
    }
}
