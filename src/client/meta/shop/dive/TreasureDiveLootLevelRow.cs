using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>A row for a level of the treasure dive that has better rewards, with their rarities.</summary>
public sealed class TreasureDiveLootLevelRow : Behaviour
{
    private const float PastOpacity = 0.45f;

    [Bound] private ControlGroup m_group = null!;
    [Bound] private Label m_text = null!;
    [Bound] private List<Graphic> m_rarities = [];
    [Bound] private SceneObject m_bonusHighlight = null!;
    private uint m_level;

    public void Prepare(uint level, IReadOnlyList<uint> rarities)
    {
        m_level = level;
        m_text.Text = level.ToString(CultureInfo.InvariantCulture);
        for (var i = 0; i < m_rarities.Count; i++)
        {
            m_rarities[i].Object.Active = i < rarities.Count;
            if (i < rarities.Count)
                m_rarities[i].Colour = ZorthColors.Rarity((int)Math.Clamp(rarities[i], 1, 5));
        }
    }

    /// <summary>Highlights the row or lets it fade, depending on the player's level in the dive.</summary>
    public void ShowAt(uint level)
    {
        m_bonusHighlight.Active = level == m_level;
        m_group.Opacity = level > m_level ? PastOpacity : 1;
    }
}
