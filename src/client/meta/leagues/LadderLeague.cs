using System.Globalization;
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Leagues;

/// <summary>A card for one league, with its badge, name, infamy and divisions.</summary>
public sealed class LadderLeague : Behaviour
{
    /// <summary>How much higher a league's badge is placed than the one before.</summary>
    private const float Step = 131;

    [Bound] private Image m_card = null!;
    [Bound] private Image m_emblem = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private Graphic m_infamyIcon = null!;
    [Bound] private SceneObject m_divisions = null!;
    [Bound] private SceneObject m_division = null!;
    [Bound] private SceneObject m_crown = null!;
    private readonly Dictionary<uint, SceneObject> m_divisionIcons = [];

    /// <summary>The league's number.</summary>
    public uint League { get; private set; }

    public Colour Colour { get; private set; }

    /// <param name="tiers">The league's tiers, the lowest first.</param>
    /// <param name="maxInfamy">The highest infamy that still belongs to the league.</param>
    public void Prepare(IReadOnlyList<LeagueTierRow> tiers, uint maxInfamy)
    {
        var lowest = tiers[0];
        (League, Colour) = (lowest.LeagueNumber, lowest.Color);
        m_name.TextID = lowest.Name;
        UIUtils.SetSprite(m_emblem, lowest.Icon);
        m_emblem.Object.Parent!.Rect.AnchoredPosition += new Vector2(0, Step * (League - 1));
        m_infamy.Text = lowest.MinInfamy == 0 ? string.Create(CultureInfo.InvariantCulture, $"0-{maxInfamy}") : string.Create(CultureInfo.InvariantCulture, $"{lowest.MinInfamy}+");
        foreach (var division in tiers.Select(tier => tier.TierNumber).OfType<uint>())
        {
            var icon = m_division.Copy(m_divisions);
            icon.Active = true;
            icon.GetInChildren<Label>(true)!.Text = StringUtils.ToRomanNumeral(division);
            m_divisionIcons[division] = icon;
        }
        m_crown.Active = m_divisionIcons.Count == 0;
    }

    /// <summary>Highlights the player's league and division, and marks those that the player has passed.</summary>
    public void EnableHilight(uint league, uint? tier)
    {
        var isOwn = league == League;
        foreach (var (division, icon) in m_divisionIcons)
        {
            // Division 1 is the highest.
            var isDone = League < league || isOwn && division > tier;
            icon.Require<Image>().Sprite = SceneAssets.Get<Sprite>(isOwn && division == tier ? "ship-and-crew/divisionNow" : isDone ? "ship-and-crew/divisionDone" : "ship-and-crew/division");
            icon.GetInChildren<Label>(true)!.Colour = isOwn && division == tier ? Colour.Parse("#542E00") : isDone ? Colour.White : ZorthColors.blue;
        }
        if (!isOwn)
        {
            m_infamy.Colour = m_infamyIcon.Colour = Colour.Parse("#BED6E4");
            return;
        }
        m_card.Sprite = SceneAssets.Get<Sprite>("ship-and-crew/panelSun");
        m_emblem.Object.Rect.SizeDelta *= 1.25f;
        m_emblem.Object.Rect.AnchoredPosition *= 1.25f;
        m_emblem.Object.AddComponent<SinScaler>(scaler => (scaler.UseRandomPhase, scaler.PeriodLength, scaler.MinScale, scaler.MaxScale) = (false, 2, 0.97f, 1.03f));
        LeagueIcon.AddGlow(m_emblem.Object, League, 460);
    }
}
