/*
 * Shows one resource's balance as text and, where a background is bound, as a bar. Enabling, a
 * change of this resource and Prepare all go through Restart, which replaces the running routine.
 * That routine waits until the map has been received and no popup blocks it, then calls Animate
 * every frame until the shown number equals the balance.
 */
using System.Collections;
using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Meta;

namespace Zorth.UI;

/// <summary>The balance of one resource, counting up when something is gained.</summary>
public sealed class Resourcebar : Behaviour
{
    private const float HalfFull = 42_000;

    [Bound] private ResourceType.Type m_resourceType;
    [Bound] private ResourceIcon m_resourceIcon = null!;
    [Bound] private RectTransform? m_background;
    [Bound] private RectTransform? m_current;
    [Bound] private Label m_balanceText = null!;
    [Bound] private bool m_startWithoutAnimation = true;
    private float m_currentFloat, m_currentVelocity;
    private Routine? m_update;

    public void Prepare(ResourceType.Type resourceType, bool forceReset = false)
    {
        var old = m_resourceType;
        m_resourceType = resourceType;
        m_resourceIcon.Prepare(resourceType);
        // The same resource again leaves a running count alone, unless a reset is forced;
        // otherwise the new balance is taken over without counting.
        if (old == resourceType && !forceReset)
            return;
        m_currentVelocity = 0;
        m_currentFloat = ZorthResources.Get(resourceType);
        Restart();
    }

    protected override void OnEnable()
    {
        m_resourceIcon.Prepare(m_resourceType);
        ZorthResources.OnChanged.AddListener(Changed);
        // Without this flag the count goes on from the last value shown, so gains made while the
        // bar was disabled are counted up.
        if (m_startWithoutAnimation)
            m_currentFloat = ZorthResources.Get(m_resourceType);
        Restart();
    }

    protected override void OnDisable() => ZorthResources.OnChanged.RemoveListener(Changed);

    private void Changed(ResourceType.Type type)
    {
        if (type == m_resourceType)
            Restart();
    }

    private void Restart()
    {
        // Two routines at once would both move m_currentFloat. The velocity is kept, so a further
        // gain continues the movement smoothly.
        m_update?.Stop();
        m_update = IsOn ? StartRoutine(Update()) : null;
    }

    private IEnumerator Update()
    {
        yield return Wait.Until(() => InstanceController.Instance is { ShowMapReceived: true } && NotificationPopup.Blocked?.Invoke() != true);
        while (Animate())
            yield return null;
    }

    /// <summary>A rise counts up, by one at least; a fall is shown at once.</summary>
    private bool Animate()
    {
        var balance = ZorthResources.Get(m_resourceType);
        // The added 1 keeps the end of a rise from crawling. In a fall from 100 to 40 the step is
        // still above 40, so Min gives 40 at once.
        m_currentFloat = Math.Min(SmoothDamp.Step(m_currentFloat, balance, ref m_currentVelocity, 0.3f, GameTime.Delta) + 1, balance);
        var shown = (int)MathF.Round(m_currentFloat);
        var cap = ZorthResources.Cap(m_resourceType);
        if (m_background != null)
        {
            // Without a positive cap the bar follows a curve that nears full but doesn't reach it:
            // a balance of 42,000 gives the cube root of 0.5, about 0.79 of the width.
            var share = cap is > 0 ? m_currentFloat / cap.Value : MathF.Cbrt(MathF.Atan(m_currentFloat / HalfFull) / (MathF.PI / 2));
            BarMask.Set(m_current, RectEdge.Left, m_background.Width * Math.Clamp(share, 0, 1), m_background.Width);
        }
        m_balanceText.Text = PriceLabel.FormatCurrency(shown, false);
        m_balanceText.Colour = cap != null && shown >= cap ? ZorthColors.red : Colour.White;
        Get<ToolTip>()?.SetArguments(PriceLabel.FormatCurrency(cap ?? 0, false));
        return shown != balance;
    }
}
