using System.Collections;
using System.Globalization;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the sum of a ship's recent damage and repairs as a number, which fades after a second without changes.</summary>
public sealed class DamageIndicator : Behaviour
{
    [Bound] private Label m_text = null!;
    [Bound] private Colour m_damage = Colour.Parse("#FF9C86");
    [Bound] private Colour m_heal = Colour.Parse("#7BE495");
    private int m_value;

    public void AddDamage(int damage, Colour? own = null)
    {
        if (Object.Parent?.ActiveInScene != true)
            return;
        m_value += damage;
        m_text.Text = m_value == 0 ? "" : m_value.ToString("+#;-#", CultureInfo.InvariantCulture);
        m_text.Colour = m_value < 0 ? own ?? m_damage : m_heal;
        Object.Active = true;
        StopAllRoutines();
        StartRoutine(Fade());
    }

    private IEnumerator Fade()
    {
        yield return Wait.Seconds(1);
        for (var alpha = 1f; alpha >= 0; alpha -= GameTime.Delta)
        {
            m_text.Alpha = alpha;
            yield return null;
        }
        Object.Active = false;
    }

    /// <summary>Resets the sum, so that the next ship doesn't start with the damage of this one.</summary>
    protected override void OnDisable()
    {
        m_value = 0;
        Object.Active = false;
    }
}
