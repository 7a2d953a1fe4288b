/*
 * Fills the header that GuildInfoDialog and GuildInfoView share from a GroupInfo. Prepare can be
 * called again with the same or another guild, since it sets each text, colour and visibility
 * anew. The layout is adjusted in between by FitDescription, which moves the edges of the
 * rectangles by the change in the description's height.
 */
using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Guilds;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows a guild's picture with its trophies, its name, description and numbers.</summary>
public sealed class GuildHeader : Behaviour
{
    /// <summary>
    /// Tints the cup of a trophy that the guild has never won. Won cups are white, which leaves
    /// their picture's own colours.
    /// </summary>
    private static readonly Colour s_notWon = Colour.Parse("#4A5A52");

    /// <summary>The usual height of the description.</summary>
    private const float UsualHeight = 84;

    [Bound] private RectTransform m_stage = null!;
    [Bound] private RectTransform m_facts = null!;
    [Bound] private FlutteringPicture m_hall = null!;
    [Bound] private Label m_name = null!;
    [Bound] private Label m_tag = null!;
    [Bound] private Label m_description = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private Label m_rank = null!;
    [Bound] private Label m_lastRivalryScore = null!;
    [Bound] private Image m_guildTypeImage = null!;
    [Bound] private TextLocalizer m_guildTypeText = null!;
    [Bound] private Label m_minimumInfamy = null!;
    [Bound] private SceneObject m_minimumInfamyGroup = null!;

    /// <summary>Gold, silver, bronze.</summary>
    [Bound] private List<Image> m_cups = [];
    [Bound] private List<SceneObject> m_glints = [];
    [Bound] private List<Label> m_rivalryTrophies = [];

    /// <summary>Makes the picture smaller if the description is long.</summary>
    private void FitDescription()
    {
        var description = m_description.Rect;
        // The change is measured from the present height, so it may be negative. If 120 is needed
        // and the height is 84, the edges move up by 36. If a short text follows at a height of
        // 120, they move by -36, back to the usual layout.
        var more = Math.Max(UsualHeight, m_description.HeightFor(description.Width)) - description.Height;
        description.OffsetMax = description.OffsetMax with { Y = description.OffsetMax.Y + more };
        m_facts.OffsetMax = m_facts.OffsetMax with { Y = m_facts.OffsetMax.Y + more };
        // The picture's lower edge moves by the same amount as the upper edges of the texts, so
        // the two areas neither overlap nor drift apart.
        m_stage.OffsetMin = m_stage.OffsetMin with { Y = m_stage.OffsetMin.Y + more };
    }

    public void Prepare(GroupInfo guild)
    {
        var properties = guild.properties;
        GuildLook.ShowHall(m_hall, guild.Group);
        m_name.Text = properties.name;
        m_tag.Text = $"[{properties.tag}]";
        m_description.Text = properties.description;
        // Has to follow the assignment of the description, whose height it measures.
        FitDescription();
        m_infamy.Text = StringUtils.ToStringWithThousandSeparators((int)guild.rating);
        m_rank.Text = string.Create(CultureInfo.InvariantCulture, $"{guild.rank}.");
        m_lastRivalryScore.Text = guild.last_rivalry_score.ToString(CultureInfo.InvariantCulture);
        GuildLook.ShowKind(properties.flags, m_guildTypeImage, m_guildTypeText);
        // Hidden if the rules have no infamy limit or the guild sets none.
        m_minimumInfamyGroup.Active = GuildRules.HasInfamyLimit && properties.minimum_infamy > 0;
        m_minimumInfamy.Text = properties.minimum_infamy.ToString(CultureInfo.InvariantCulture);
        // The order must match that of m_cups, m_glints and m_rivalryTrophies, which are read with
        // the same index and need an entry for each of the three.
        uint[] won = [guild.rivalry_trophies_gold, guild.rivalry_trophies_silver, guild.rivalry_trophies_bronze];
        for (var i = 0; i < won.Length; i++)
        {
            m_rivalryTrophies[i].Text = won[i] == 0 ? "-" : won[i].ToString(CultureInfo.InvariantCulture);
            m_cups[i].Colour = won[i] == 0 ? s_notWon : Colour.White;
            m_glints[i].Active = won[i] > 0;
        }
    }
}
