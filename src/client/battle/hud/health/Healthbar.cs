using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows hit points as a bar that changes smoothly, with floating numbers for hits and repairs above it.</summary>
public sealed class Healthbar : Behaviour
{
    private const int ReadyNumbers = 20;
    private const float ChangeSeconds = 1;

    [Bound] private Label? m_text;

    /// <summary>The hit points that are left. The band behind it shows what was just lost or gained.</summary>
    [Bound] private Image m_bar = null!;
    [Bound] private Image m_band = null!;
    [Bound] private Colour m_lostColour = Colour.Parse("#FBE9C6");
    [Bound] private Colour m_gainColour = Colour.Parse("#7BE495");
    [Bound] private DamageIndicator? m_change;
    [Bound] private DamageIndicator? m_reflectChange;
    [Bound] private Image? m_reflectIcon;
    [Bound] private SceneObject? m_healStack;
    [Bound] private SceneObject? m_damageStack;
    [Bound] private SceneObject? m_floatingHealPrefab;
    [Bound] private SceneObject? m_floatingDamagePrefab;
    private int m_value, m_maxValue;
    private float m_valueAnim, m_valueAnimVel, m_maxAnim, m_maxAnimVel;
    private bool m_dirty = true, m_valueInitialized, m_maxInitialized, m_suppressChangeOnce;
    private Sprite? m_reflectSprite;

    public int Value => m_value;

    public int MaxValue => m_maxValue;

    /// <summary>The colour of losses, if it isn't the usual one.</summary>
    public Colour? LossColour { get; set; }

    /// <summary>How far the floating numbers of hits extend to the right and up.</summary>
    public Vector2 HitsArea
    {
        get
        {
            var area = Vector2.Zero;
            for (var i = 0; i < (m_damageStack?.Children.Count ?? 0); i++)
            {
                if (m_damageStack!.Children[i].Get<FloatingDamage>() is { } number)
                    area = Vector2.Max(area, m_damageStack.Rect.AnchoredPosition + number.UpperRightCorner);
            }
            return area;
        }
    }

    /// <summary>Keeps the floating numbers beside the name over the bar: hits to its right, repairs to its left.</summary>
    /// <param name="left">The distance from the bar's middle to the left.</param>
    /// <param name="right">The distance from the bar's middle to the right.</param>
    public void KeepNumbersAside(float left, float right)
    {
        if (m_damageStack != null)
            m_damageStack.Rect.AnchoredPosition = m_damageStack.Rect.AnchoredPosition with { X = right };
        if (m_healStack != null)
            m_healStack.Rect.AnchoredPosition = m_healStack.Rect.AnchoredPosition with { X = -left };
    }

    protected override void OnCreate()
    {
        m_reflectSprite = m_reflectIcon?.Sprite;
        m_change?.Object.Active = false;
        m_reflectChange?.Object.Active = false;
        if (InstanceController.Instance is not { } instance)
            return;
        if (m_floatingDamagePrefab != null)
            instance.FloatingDamagePool ??= new GameObjectPool(m_floatingDamagePrefab, ReadyNumbers);
        if (m_floatingHealPrefab != null)
            instance.FloatingHealPool ??= new GameObjectPool(m_floatingHealPrefab, ReadyNumbers);
    }

    public void SetValue(int value, bool animate)
    {
        if (!Take(value, ref m_value, ref m_valueInitialized, ref m_valueAnim, ref m_valueAnimVel, animate, out var change))
            return;
        if (change != 0 && animate)
        {
            if (m_suppressChangeOnce)
                m_suppressChangeOnce = false;
            else
                m_change?.AddDamage(change, LossColour);
        }
        ShowText();
    }

    public void SetMaxValue(int maxValue, bool animate)
    {
        if (Take(maxValue, ref m_maxValue, ref m_maxInitialized, ref m_maxAnim, ref m_maxAnimVel, animate, out _))
            ShowText();
    }

    /// <summary>Stores a new value. The first one is shown at once and doesn't count as a change.</summary>
    /// <returns>Whether the value has changed.</returns>
    private static bool Take(int value, ref int stored, ref bool initialized, ref float shown, ref float speed, bool animate, out int change)
    {
        change = initialized ? value - stored : 0;
        var isFirst = !initialized;
        initialized = true;
        if (value == stored)
            return false;
        if (isFirst || !animate)
            (shown, speed) = (value, 0);
        stored = value;
        return true;
    }

    private void ShowText()
    {
        if (m_text != null)
            m_text.Text = $"{StringUtils.ToStringWithThousandSeparators(m_value)} / {StringUtils.ToStringWithThousandSeparators(m_maxValue)}";
        m_dirty = true;
    }

    /// <summary>Shows no number for the next change.</summary>
    public void SuppressChangeOnce() => m_suppressChangeOnce = true;

    protected override void OnUpdate()
    {
        PushApart(m_damageStack);
        PushApart(m_healStack);
        if (!m_dirty)
            return;
        m_valueAnim = SmoothDamp.Step(m_valueAnim, m_value, ref m_valueAnimVel, ChangeSeconds, GameTime.Delta);
        m_maxAnim = SmoothDamp.Step(m_maxAnim, m_maxValue, ref m_maxAnimVel, ChangeSeconds, GameTime.Delta);
        var real = m_maxValue == 0 ? 1 : m_value / (float)m_maxValue;
        var shown = m_maxAnim == 0 ? 1 : MathF.Round(m_valueAnim) / m_maxAnim;
        var (low, high) = (Math.Min(real, shown), Math.Max(real, shown));
        if ((high - low) * m_bar.Rect.Width * (m_bar.Canvas?.PixelsPerUnit ?? 1) < 1)
            low = high;
        m_bar.Fill = low;
        m_band.Fill = high > low ? high : 0;
        m_band.Colour = shown > real ? m_lostColour : m_gainColour;
        m_dirty = MathF.Round(m_valueAnim) != m_value || MathF.Round(m_maxAnim) != m_maxValue;
    }

    /// <summary>Moves older numbers up, so that they don't overlap with newer ones below.</summary>
    private static void PushApart(SceneObject? stack)
    {
        for (var i = (stack?.Children.Count ?? 0) - 2; i >= 0; i--)
        {
            if (stack!.Children[i].Get<FloatingDamage>() is { } upper && stack.Children[i + 1].Get<FloatingDamage>() is { } lower)
                upper.PushUp(lower);
        }
    }

    public void ShowHealthChange(int amount, bool crit, bool own, bool reflect, bool chargeBackReflect)
    {
        if (amount == 0)
            return;
        if (reflect && (m_reflectChange ?? m_change) is { } sum)
        {
            ShowReflected(sum, amount, chargeBackReflect);
            return;
        }
        var pool = amount < 0 ? InstanceController.Instance?.FloatingDamagePool : InstanceController.Instance?.FloatingHealPool;
        if (pool == null || (amount < 0 ? m_damageStack : m_healStack) is not { } stack)
            return;
        var number = pool.Alloc();
        number.SetParent(stack);
        number.Active = true;
        number.Require<FloatingDamage>().Prepare(amount, crit, own, pool);
    }

    public void ShowReflectChange(int amount, bool crit, bool chargeBackReflect) => ShowHealthChange(amount, crit, own: true, reflect: true, chargeBackReflect);

    private void ShowReflected(DamageIndicator sum, int amount, bool chargeBackReflect)
    {
        if (m_reflectIcon != null)
        {
            m_reflectIcon.Sprite = (chargeBackReflect ? SceneAssets.Get<Sprite>("stats/stat_charge_back") : null) ?? m_reflectSprite;
            m_reflectIcon.Transform.LocalScale = new Vector3(chargeBackReflect ? 0.8f : 1);
        }
        sum.AddDamage(amount);
    }
}
