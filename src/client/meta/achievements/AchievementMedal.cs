using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>An achievement's medal, with a star for each tier. The rim is bronze, silver or gold, depending on how many tiers are complete.</summary>
public sealed class AchievementMedal : Behaviour
{
    private static readonly Colour s_dim = new(0, 0, 0, 0.8f);

    private static readonly Colour[] s_fields = [Colour.Parse("#F08A6A"), Colour.Parse("#5BAEF0"), Colour.Parse("#F2C04C"), Colour.Parse("#4CC58E"), Colour.Parse("#A884EE")];

    [Bound] private Image m_rim = null!;
    [Bound] private Image m_field = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private List<Image> m_stars = [];

    /// <param name="claimed">The number of complete tiers.</param>
    public void Prepare(AchievementRow row, uint claimed)
    {
        var tiers = StaticData.Achievements.Where(other => other.ID == row.ID).Max(other => other.Tier);
        m_rim.Sprite = SceneAssets.Get<Sprite>(claimed >= tiers ? "progress/disc" : claimed * 2 >= tiers ? "progress/discSilver" : "progress/discBronze");
        m_field.Colour = s_fields[row.ID % s_fields.Length];
        m_icon.Sprite = SceneAssets.Get<Sprite>(row.Icon);
        foreach (var (i, star) in m_stars.Index())
        {
            star.Object.Active = i < tiers;
            star.Colour = i < claimed ? Colour.White : s_dim;
        }
    }
}
