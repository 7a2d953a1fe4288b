/*
 * Builds a league's badge from sprites chosen by league and division number, with an optional
 * glow. Each Prepare replaces the glow that the one before it made, whereas AddGlow is static and
 * leaves the glow it returns to its caller.
 */
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>The badge of a league with the mark of its division.</summary>
public sealed class LeagueIcon : Behaviour
{
    private const float GlowSize = 320;

    [Bound] private Image m_icon = null!;
    [Bound] private Image? m_division;
    private SceneObject? m_glow;

    public void Prepare(uint leagueNumber, uint? divisionNumber = null, bool showGlow = false)
    {
        m_icon.Sprite = SceneAssets.Get<Sprite>($"leagues/league_{leagueNumber}");
        if (m_division != null)
        {
            // Without a division the mark is hidden, so that an icon used again doesn't keep the
            // old one.
            m_division.Object.Active = divisionNumber != null;
            if (divisionNumber != null)
                m_division.Sprite = SceneAssets.Get<Sprite>($"leagues/league_div_{divisionNumber}");
        }
        m_glow?.Destroy();
        m_glow = showGlow ? AddGlow(m_icon.Object, leagueNumber, GlowSize) : null;
    }

    public void Prepare(LeagueTierRow tier, bool showGlow = false) => Prepare(tier.LeagueNumber, tier.TierNumber, showGlow);

    /// <summary>Light in the league's colour behind a badge; null if its template is missing.</summary>
    public static SceneObject? AddGlow(SceneObject badge, uint leagueNumber, float size)
    {
        if (badge.Parent is not { } parent || Content.Load<SceneObject>("effects/items/Glow")?.Copy(parent) is not { } glow)
            return null;
        // Taking over the badge's place among its siblings puts the glow behind it.
        glow.SiblingIndex = badge.SiblingIndex;
        // Both anchors meet in the middle of the badge's own, for example at 0.4 for 0.2 and 0.6,
        // so that SizeDelta alone decides the size.
        glow.Rect.AnchorMin = glow.Rect.AnchorMax = (badge.Rect.AnchorMin + badge.Rect.AnchorMax) / 2;
        glow.Rect.SizeDelta = new Vector2(size);
        // Uses the centre of the badge's rectangle, which differs from its position if the pivot
        // is off centre.
        glow.Transform.Position = badge.Transform.ToWorld(new Vector3(badge.Rect.Rect.Centre, 0));
        // The league's first tier gives the colour; without one the template's colour stays.
        if (StaticData.LeagueTiers.FirstOrDefault(row => row.LeagueNumber == leagueNumber) is { } tier)
            glow.Require<Image>().Colour = tier.Color;
        return glow;
    }
}
