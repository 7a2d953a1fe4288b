/*
 * Draws one level of the journey: its number, picture, state and the two halves of the progress
 * bar beside it. CaptainJourneyView calls Prepare whenever it fills an entry, and SetSelected as
 * the list scrolls. Entries are filled again for other levels, so Prepare sets each part both ways
 * instead of relying on its former state.
 */
using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>A player level in the list, with a part of the progress bar that leads through all levels.</summary>
public sealed class CaptainLevelScrollEntry : Behaviour
{
    [Bound] private Label m_level = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private SceneObject m_glow = null!;
    [Bound] private SceneObject m_passed = null!;
    [Bound] private MultiImage m_levelContainer = null!;
    [Bound] private Image m_levelContainerHighlight = null!;
    [Bound] private SceneObject m_leftBarBackground = null!;
    [Bound] private SceneObject m_rightBarBackground = null!;
    [Bound] private SceneObject m_leftGreenBackground = null!;
    [Bound] private SceneObject m_rightGreenBackground = null!;
    [Bound] private RectTransform m_leftBlueBackground = null!;
    [Bound] private RectTransform m_rightBlueBackground = null!;
    private SnappingScroll m_scroll = null!;
    private float m_selectedParam;

    /// <summary>
    /// Null until the first Prepare; CaptainJourneyView skips such entries when it scales them.
    /// </summary>
    public CaptainRow? CaptainRow { get; private set; }

    /// <param name="previous">Null at the first level.</param>
    /// <param name="next">Null at the last.</param>
    public void Prepare(CaptainRow captainRow, CaptainRow? previous, CaptainRow? next, SnappingScroll scroll)
    {
        (CaptainRow, m_scroll) = (captainRow, scroll);
        var (level, own) = (captainRow.LevelID, (int)Captain.Level);
        m_level.Text = level.ToString(System.Globalization.CultureInfo.InvariantCulture);
        m_leftBarBackground.Active = previous != null;
        m_rightBarBackground.Active = next != null;
        // Green marks completed stretches: the left half once this level is reached, the right
        // half only once the next one is. Blue marks the stretch in progress.
        m_leftGreenBackground.Active = own >= level;
        m_rightGreenBackground.Active = level < own;
        m_leftBlueBackground.Object.Active = own == level - 1;
        m_rightBlueBackground.Object.Active = own == level;
        // The bar to the next level belongs half to this entry and half to the next.
        if (own == level - 1)
            Fill(m_leftBlueBackground, (Progress() - 0.5f) * 2);
        else if (own == level && next != null)
            Fill(m_rightBlueBackground, Progress() * 2);
        m_glow.Active = own == level;
        m_levelContainer.SetSprite(own == level ? 1 : 0);
        m_levelContainerHighlight.Object.Active = own != level;
        var picture = CaptainUnlocks.PictureOf(captainRow);
        m_icon.Object.Active = !string.IsNullOrEmpty(picture);
        if (m_icon.Object.Active)
            m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(picture);
        // A reached level doesn't count as passed while its picture shows a ship that the player
        // still has to buy.
        m_passed.Active = level <= own && !CaptainUnlocks.Of(level).Exists(unlock => unlock.Icon == picture && CaptainUnlocks.IsForSale(unlock));
        // Applies the last known size again, which holds until the list scrolls.
        SetSelected(m_selectedParam);
    }

    /// <summary>
    /// The share of the way to the next level, from 0 to 1. At 0.3, the own level's right half is
    /// filled to 0.6 and the next level's left half gets -0.4, which Fill clamps to 0. At 0.8, the
    /// right half is full and the left one is at 0.6.
    /// </summary>
    private static float Progress()
    {
        var need = CrewController.CaptainXPMax(Captain.Level);
        return need == 0 ? 0 : Math.Min((float)CrewController.CaptainXP(Captain.Level) / need, 1);
    }

    /// <summary>
    /// Sizes the bar by its anchors alone; the offsets must be zero, or they would add to the
    /// width.
    /// </summary>
    private static void Fill(RectTransform bar, float share)
    {
        (bar.AnchorMin, bar.AnchorMax) = (Vector2.Zero, new Vector2(Math.Clamp(share, 0, 1), 1));
        (bar.OffsetMin, bar.OffsetMax) = (Vector2.Zero, Vector2.Zero);
    }

    /// <param name="t">1 if the level is at the arrow, 0 from a distance of one level on.</param>
    public void SetSelected(float t)
    {
        m_selectedParam = t;
        // At 0.5 the container is scaled to 1.2 and the icon to 1.15.
        var size = Math.Clamp(t, 0, 1);
        m_levelContainer.Transform.LocalScale = new Vector3(1 + 0.4f * size, 1 + 0.4f * size, 1);
        m_levelContainerHighlight.Colour = Colour.White with { A = t };
        m_icon.Transform.LocalScale = new Vector3(1 + 0.3f * size, 1 + 0.3f * size, 1);
    }

    /// <summary>
    /// Needs an earlier Prepare, which sets both the row and the scroll.
    /// </summary>
    public void OnClick() => m_scroll.ScrollTo((CaptainRow!.LevelID - 1f) / (StaticData.Captain.Count - 1), false, false);
}
