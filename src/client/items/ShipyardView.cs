using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Items;

/// <summary>The shipyard in the harbour's scene, where the shop shows its ships too. While it is active, the harbour's camera looks at it from a position of its own.</summary>
public sealed class ShipyardView : Behaviour
{
    [Bound] private Transform m_eye = null!;
    [Bound] private Transform m_berth = null!;
    [Bound] private Transform m_sample = null!;
    [Bound] private Vector3 m_from;
    [Bound] private Vector3 m_turn;
    [Bound] private SceneObject m_painter = null!;
    [Bound] private ModelRenderer m_brush = null!;
    [Bound] private ModelRenderer m_pot = null!;
    [Bound] private ModelRenderer m_otherPot = null!;
    private Vector3 m_placeBefore;
    private Vector3 m_turnBefore;

    /// <summary>The parent of the player's own ship.</summary>
    public Transform Berth => m_berth;

    /// <summary>The parent of a ship that the shop shows; the player can turn it. Empty otherwise.</summary>
    public Transform Sample => m_sample;

    /// <summary>Shows a ship that is for sale in place of the player's own; null shows that one again.</summary>
    public void ShowSample(SceneObject? figure)
    {
        m_sample.Object.DestroyImmediateChildren();
        // Between the panels of a narrow window there is less room.
        m_sample.LocalScale = new Vector3(Device.ScreenWidth < 1.7f * Device.ScreenHeight ? 0.8f : 1);
        figure?.SetParent(m_sample.Object);
        m_berth.Object.Active = figure == null;
        Object.Active = figure != null;
    }

    /// <summary>Shows or hides the paint pots and the brush beside the ship.</summary>
    /// <param name="colour">The colour of the brush and its pot; null for a clean brush without a pot.</param>
    /// <param name="other">The colour of the second pot; null for none.</param>
    public void ShowSkinPots(bool show, string? colour, string? other)
    {
        m_painter.Active = show;
        m_brush.Colours = "brush=" + (colour ?? "#E8DFC8");
        m_pot.Object.Active = colour != null;
        m_pot.Colours = colour == null ? "" : "paint=" + colour;
        m_otherPot.Object.Active = other != null;
        m_otherPot.Colours = other == null ? "" : "paint=" + other;
    }

    protected override void OnEnable()
    {
        (m_placeBefore, m_turnBefore) = (m_eye.LocalPosition, m_eye.LocalAngles);
        (m_eye.LocalPosition, m_eye.LocalAngles) = (m_from, m_turn);
    }

    protected override void OnDisable()
    {
        if (m_eye.Object.IsAlive())
            (m_eye.LocalPosition, m_eye.LocalAngles) = (m_placeBefore, m_turnBefore);
    }
}
