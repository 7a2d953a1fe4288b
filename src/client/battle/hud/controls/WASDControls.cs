using System.Globalization;
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>
/// A desktop has no thumbs: Space or the right mouse button lends the trigger a finger, which the mouse then drags, and the digits tap
/// the skills. Keys for the stick are lent by <see cref="KeyFinger"/>.
/// </summary>
public sealed class WASDControls : Behaviour
{
    private const int TriggerFinger = 200, SkillFinger = 201;

    /// <summary>From here on the aim turns at full speed, in ways of the thumb.</summary>
    private const float LongestPull = 2.25f;

    private static readonly Key[] s_skillKeys = [Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4];

    private bool m_holds, m_wasDown;
    private SceneObject? m_labelled;
    private Vector2 m_start, m_pull;

    protected override void OnUpdate()
    {
        HoldTrigger(Input.IsDown(Key.Space) || Input.IsDown(MouseButton.Right) && Input.TypingInto == null);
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
            var middle = button.Thumb.Parent!.ToWorld(Vector3.Zero);
            (m_start, m_pull) = (new Vector2(middle.X, middle.Y), Vector2.Zero);
            Pointers.Press(TriggerFinger, button.Object, m_start);
            m_holds = true;
        }
        else if (m_holds && !Input.IsDown(MouseButton.Left))
        {
            m_pull = Keep(m_pull + Input.MouseDelta, LongestPull * button.DistanceOnScreen);
            Pointers.Move(TriggerFinger, m_start + m_pull);
        }
    }

    /// <summary>Neither further than counts nor to where the shot would be cancelled.</summary>
    private Vector2 Keep(Vector2 pull, float longest)
    {
        if (pull.Length() > longest)
            pull = Vector2.Normalize(pull) * longest;
        var area = FireButton.AimedArea.Grow(-1);
        return Vector2.Clamp(m_start + pull, area.Min, area.Max) - m_start;
    }

    private static void TapSkills(CombatSkills bar)
    {
        for (var i = 0; i < s_skillKeys.Length && i < bar.Object.Children.Count; i++)
        {
            if (!Input.WasPressed(s_skillKeys[i]))
                continue;
            var icon = bar.Object.Children[i];
            var middle = icon.Transform.ToWorld(new Vector3(icon.Rect.Rect.Centre, 0));
            Pointers.Press(SkillFinger + i, icon, new Vector2(middle.X, middle.Y));
            Pointers.Release(SkillFinger + i);
        }
    }
}
