/*
 * Picks one of three states in each update from the aiming reticle above it in the hierarchy: a
 * distance, a damage percentage or an empty label. The late update then measures the label and
 * reserves its area in the crowd of PlayerIndicators, so the reserved size fits the text that was
 * set before it.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows beside the reticle by how much the target is out of range, or the reduced damage that a hit would do.</summary>
[UpdateOrder(UpdateOrders.SignParts)]
public sealed class TargetDistance : Behaviour
{
    [Bound] private Label? m_text;
    [Bound] private Colour m_maxRangeColor = new(1, 0, 0);
    [Bound] private Colour m_damagePercentageColor = new(1, 1, 0);
    private IAimingReticle? m_aimingReticle;
    /// <summary>
    /// What m_distance was last built from. The string is formatted again only when the tenths or
    /// the words differ, which also covers a change of language.
    /// </summary>
    private (int Tenths, string Words) m_off;
    private string m_distance = "";

    protected override void OnUpdate()
    {
        m_aimingReticle ??= GetInParents<IAimingReticle>();
        // Range goes first: a target out of reach shows its distance even if the damage would be
        // reduced too.
        if (m_aimingReticle is { CurrentSkill: not null, DistanceToReach: not 0 } off)
            Show("ruler-horizontal", Distance(off.DistanceToReach), m_maxRangeColor);
        else if (m_aimingReticle is { CurrentSkill: not null, DamagePercentage: < 100 } weak)
            Show("burst", Percentage(weak.DamagePercentage), m_damagePercentageColor);
        else
            Show(null, "", m_maxRangeColor);
    }

    /// <summary>The text for a distance, rounded up so that it is never 0.0.</summary>
    private string Distance(float off)
    {
        // For example, -0.42 gives 5 tenths and the "too near" words, and the text gets 0.5.
        var now = ((int)MathF.Ceiling(MathF.Abs(off) * 10), Localization.Instance.Get(off < 0 ? "MI_TOO_NEAR" : "MI_TOO_FAR"));
        if (now != m_off)
            m_distance = string.Format(StringUtils.Culture, now.Item2, now.Item1 / 10f);
        m_off = now;
        return m_distance;
    }

    /// <summary>Keeps the indicators of ships off the text.</summary>
    protected override void OnLateUpdate()
    {
        if (m_text is not { Text.Length: > 0 } label || PlayerIndicators.Instance is not { Crowd: { } crowd } signs)
            return;
        var size = new Vector2(label.PreferredWidth, label.Size);
        var middle = signs.Transform.ToLocal(Transform.Position);
        // The rectangle starts at its corner, so half the size is taken off the middle.
        crowd.Reserve(new Rect(new Vector2(middle.X, middle.Y) - size / 2, size));
    }

    private void Show(string? symbol, string text, Colour colour)
    {
        if (m_text is { } label)
            (label.Icon, label.Text, label.Colour) = (symbol, text, colour);
    }

    private static readonly string[] s_percentages = [.. Enumerable.Range(0, 100).Select(p => p + "%")];

    /// <summary>
    /// Negative values read as 0%, and 100 or more as "&gt;100%", so the index stays within 0 to
    /// 99.
    /// </summary>
    internal static string Percentage(int value) => value >= 100 ? ">100%" : s_percentages[Math.Max(value, 0)];
}
