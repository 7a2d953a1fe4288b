using System.Globalization;
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// Controls a battle with keyboard and mouse. Space or the right mouse button presses the fire button; then the mouse, whose pointer is hidden, turns the
/// aim. The digits press the skills, and more keys replace clicks while the pointer is hidden. The keys for steering are handled by <see cref="KeyFinger"/>.
/// </summary>
[UpdateOrder(UpdateOrders.BeforeMenu)]
public sealed class WASDControls : Behaviour
{
    public const int TriggerFinger = 200;

    private const int SkillFinger = 201;

    /// <summary>The degrees by which the aim turns when the mouse moves by a pixel.</summary>
    private const float DegreesPerPixel = 0.08f;

    private static readonly Key[] s_skillKeys = [Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4, Key.Digit5, Key.Digit6, Key.Digit7, Key.Digit8];

    private bool m_holds, m_wasDown, m_wasClicked;
    private float m_wheel;
    private SceneObject? m_labelled;

    protected override void OnUpdate()
    {
        HoldTrigger(Input.IsDown(Key.Space) || Input.IsDown(MouseButton.Right) && Input.TypingInto == null);
        Aim();
        ChooseTarget();
        if (CombatSkills.Instance is not { } bar)
            return;
        TapSkills(bar);
        LabelSkills(bar);
    }

    private void LabelSkills(CombatSkills bar)
    {
        var icons = bar.Object.Children;
        if (icons.Count == 0 || m_labelled == icons[^1])
            return;
        m_labelled = icons[^1];
        for (var i = 0; i < Math.Min(s_skillKeys.Length, icons.Count); i++)
            icons[i].Get<SkillIcon>()?.ShowKey((i + 1).ToString(CultureInfo.InvariantCulture));
    }

    protected override void OnDisable() => HoldTrigger(false);

    private void HoldTrigger(bool held)
    {
        var begins = held && !m_wasDown;
        m_wasDown = held;
        if (!held || FireButton.Instance is not { } button)
        {
            if (m_holds)
                Pointers.Release(TriggerFinger);
            m_holds = false;
        }
        else if (begins)
        {
            Pointers.PressByKey(TriggerFinger, button.Object, Pointers.MiddleOf(button.Object));
            m_holds = true;
        }
    }

    private void Aim()
    {
        var wasClicked = m_wasClicked;
        m_wasClicked = Input.IsDown(MouseButton.Left);
        if (Aiming.Instance is not { ManualAimingActive: true, IsByMouse: true } aiming || FireButton.Instance is not { } button)
            return;
        // A click cancels the shot. It can't mean anything else, since the pointer is hidden.
        var isClicked = m_wasClicked && !wasClicked && Input.IsMouseHeld;
        if (isClicked || !Device.IsFocused || !Pointers.TakesKeys(button.Object) || Input.UseKey(Key.Escape))
        {
            aiming.ZoomDisableTimer = 0;
            button.CancelFire();
        }
        else if (!m_wasClicked || button.IsUnderMouse)
        {
            Input.HoldMouse();
            aiming.Turn(Input.MouseDelta * (DegreesPerPixel * ZorthPrefs.GetFloat(CustomizeControls.CameraSensitivity, 1)));
        }
    }

    private void ChooseTarget()
    {
        var overList = !Input.IsMouseHeld && Input.Wheel != Vector2.Zero && Pointers.ObjectAt(Input.MousePosition)?.GetInParents<ScrollView>() != null;
        m_wheel = overList ? 0 : m_wheel + Input.Wheel.Y;
        var (before, next, locks) = (Input.WasPressed(Key.Q) || m_wheel >= 1, Input.WasPressed(Key.E) || m_wheel <= -1, Input.WasPressed(Key.F));
        if (!before && !next && !locks)
            return;
        m_wheel = 0;
        if (FireButton.Instance is not { } button || !Pointers.TakesKeys(button.Object))
            return;
        if (locks)
            LockTargetButton.Instance?.ToggleTarget();
        else
            NextTargetButton.MoveToNext(before ? Targeting.Direction.Left : Targeting.Direction.Right);
    }

    private static void TapSkills(CombatSkills bar)
    {
        for (var i = 0; i < s_skillKeys.Length && i < bar.Object.Children.Count; i++)
        {
            if (!Input.WasPressed(s_skillKeys[i]))
                continue;
            var icon = bar.Object.Children[i];
            Pointers.PressByKey(SkillFinger + i, icon, Pointers.MiddleOf(icon));
            Pointers.Release(SkillFinger + i);
        }
    }
}
