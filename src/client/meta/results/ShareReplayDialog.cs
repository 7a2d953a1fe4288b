/*
 * Offers a battle for sharing with the guild. Create fills in the battle's score, outcome, map and
 * date from the results table and keeps its tag, which Share later sends with the message.
 * ShowGuild switches between the form and the explanation, on enabling and whenever a group is
 * joined or left, so the dialog follows changes while open.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Results;

/// <summary>Lets the player share a battle with the guild, together with a message. Explains this to players without a guild.</summary>
public sealed class ShareReplayDialog : Dialog
{
    [Bound] private SceneObject m_inGuild = null!;
    [Bound] private SceneObject m_notInGuild = null!;
    [Bound] private Label m_score = null!;
    [Bound] private TextLocalizer m_result = null!;
    [Bound] private TextLocalizer m_map = null!;
    [Bound] private Label m_timestamp = null!;
    [Bound] private Image m_mapImage = null!;
    [Bound] private Label m_guildName = null!;
    [Bound] private InputField m_message = null!;
    [Bound] private Label m_messagePlaceholder = null!;
    [Bound] private Label m_messageLength = null!;
    private string m_tag = "";

    public static ShareReplayDialog Create(ArenaTeamResults results, uint mapId)
    {
        var dialog = GetInstance<ShareReplayDialog>(DialogAssets.Require(nameof(ShareReplayDialog)));
        // Single throws unless exactly one map has this ID.
        var map = StaticData.Maps.Single(row => row.ID == mapId);
        dialog.m_tag = results.TagRaw;
        (dialog.m_score.Text, dialog.m_timestamp.Text) = (results.ScoreText, results.DateText);
        (dialog.m_result.TextID, dialog.m_map.TextID) = (results.OutcomeID, map.Name);
        dialog.m_mapImage.Sprite = Content.Load<Sprite>(map.FileName + "_icon");
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(GroupController.OnGroupJoined, _ => ShowGuild());
        this.Listen(GroupController.OnGroupLeft, _ => ShowGuild());
        ShowGuild();
    }

    /// <summary>Shows the message's length, now that the placeholder's text is known.</summary>
    protected override void OnStart() => OnValueChanged();

    private void ShowGuild()
    {
        // A missing controller is treated like having no guild.
        var guild = GroupController.Instance?.GuildInfo;
        m_inGuild.Active = guild != null;
        m_notInGuild.Active = guild == null;
        m_guildName.Text = guild == null ? "" : PlayerName.Format(guild.properties.name, guild.properties.tag);
        OnValueChanged();
    }

    /// <summary>The message: what the player has typed, or else the placeholder's text.</summary>
    private string Message => m_message.Text.Length > 0 ? m_message.Text : m_messagePlaceholder.Text;

    /// <summary>
    /// Counts the placeholder while nothing is typed, because Share would send that text: a
    /// placeholder of 20 characters with a limit of 100 shows 20 / 100.
    /// </summary>
    public void OnValueChanged() => m_messageLength.Text = $"{Message.Length} / {m_message.Limit}";

    public void Share()
    {
        // The guild is looked up again at this moment, since the player may have left it. Without
        // one nothing is sent, but the message is still emptied and the dialog closed.
        if (GroupController.Instance?.GuildInfo is { } guild)
            BattleLogController.Share(guild.Group, m_tag, Message);
        m_message.Text = "";
        Close();
    }

    public void JoinGuild() => PopAll();
}
