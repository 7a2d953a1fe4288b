using System.Globalization;
using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>A number that floats over a ship and shows a single hit or repair.</summary>
public sealed class FloatingDamage : Behaviour
{
    private const float FadeOutWaitTime = 1, FadeOutTime = 1, ZoomInTime = 0.1f;

    /// <summary>Numbers that newer ones have pushed up by more than so many rows fade.</summary>
    private const float MaxRows = 3;

    /// <summary>The scale of other players' hits, so that those of this player stand out.</summary>
    private const float OthersSize = 0.75f;

    [Bound] private Label m_text = null!;
    [Bound] private Colour m_damage = Colour.Parse("#FAF6E8");
    [Bound] private Colour m_ownDamage = Colour.Parse("#FFD36B");
    [Bound] private Colour m_heal = Colour.Parse("#7BE495");
    [Bound] private Image? m_critIcon;
    [Bound] private AlphaFader m_alphaFader = null!;
    [Bound] private float m_critFontSize = 64;
    [Bound] private float m_height = 48;
    private float m_fontSize;
    private double m_time;
    private GameObjectPool? m_owner;

    /// <summary>Its upper right corner, relative to the stack of numbers that it belongs to.</summary>
    internal Vector2 UpperRightCorner => Object.Rect.AnchoredPosition + new Vector2(m_text.PreferredWidth + (m_critIcon is { Object.Active: true } icon ? icon.Rect.Width * 1.2f : 0), m_height / 2);

    protected override void OnCreate() => m_fontSize = m_text.Size;

    public void Prepare(int amount, bool crit, bool own, GameObjectPool owner)
    {
        m_owner = owner;
        if (!Object.ActiveInScene)
            return;
        m_text.Text = amount.ToString("+#;#", CultureInfo.InvariantCulture);
        m_text.Colour = amount >= 0 ? m_heal : own ? m_ownDamage : m_damage;
        m_text.Size = (crit ? m_critFontSize : m_fontSize) * (amount >= 0 || own ? 1 : OthersSize);
        Transform.LocalPosition = Vector3.Zero;
        if (m_critIcon != null)
        {
            m_critIcon.Object.Active = crit;
            m_critIcon.Rect.AnchoredPosition = m_critIcon.Rect.AnchoredPosition with { X = m_text.PreferredWidth * (1 - m_text.Rect.Pivot.X) + m_critIcon.Rect.Width * 0.6f };
        }
        m_time = GameTime.Time;
        Step();
    }

    protected override void OnUpdate() => Step();

    private void Step()
    {
        var age = (float)(GameTime.Time - m_time);
        if (age >= FadeOutWaitTime + FadeOutTime)
        {
            m_owner?.Free(Object, true);
            return;
        }
        var left = 1 - (age - FadeOutWaitTime) / FadeOutTime;
        var room = MaxRows - Object.Rect.AnchoredPosition.Y / m_height;
        m_alphaFader.SetAlpha(Math.Clamp(Math.Min(left, room), 0, 1));
        Transform.LocalScale = new Vector3(Math.Clamp(age / ZoomInTime, 0, 1));
    }

    /// <summary>Moves up if it overlaps with a newer number below.</summary>
    public void PushUp(FloatingDamage lower)
    {
        var overlap = lower.Object.Rect.AnchoredPosition.Y + lower.m_height / 2 - (Object.Rect.AnchoredPosition.Y - m_height / 2);
        if (overlap > 0)
            Object.Rect.AnchoredPosition += new Vector2(0, overlap);
    }
}
