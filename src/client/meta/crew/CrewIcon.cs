/*
 * Fills a small view with the picture, name and level of a crew member; the level is that of the
 * row passed in, which TalentHurryDialog uses to show the level being trained for.
 */
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>A small picture of a crew member, with name and level.</summary>
public sealed class CrewIcon : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer? m_level;
    [Bound] private TextLocalizer? m_name;

    public void Prepare(CrewLevelRow crewLevel)
    {
        var row = CrewRow.Get(crewLevel.IDText);
        m_icon.Sprite = SmallIcon(row);
        m_level?.SetArguments(crewLevel.Level);
        m_name?.SetTextAndArguments(row.Name);
    }

    public static Sprite? SmallIcon(CrewRow row) => SceneAssets.GetOrDefault<Sprite>(row.Icon);
}
