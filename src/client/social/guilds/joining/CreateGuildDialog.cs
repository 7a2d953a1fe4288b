/*
 * Collects the name, tag, description, kind and minimum infamy of a new guild and hands them to
 * GroupController. Each edit of a text goes through CheckLater, which withdraws the server's
 * earlier approval and starts a delayed Check. The reply arrives as a GuildNameAvailability
 * message and SetServerValid records it in m_serverValid. UpdateCreate then decides whether the
 * button can be pressed, so it has to run after each change to the texts' approval, the kind or
 * the infamy limit.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lets the player create a guild. The server checks each text once the player has stopped typing. The guild can be created when all are allowed.</summary>
public sealed class CreateGuildDialog : Dialog
{
    [Bound] private GuildText m_name = null!;
    [Bound] private GuildText m_tag = null!;
    [Bound] private GuildText m_description = null!;
    [Bound] private GuildKinds m_type = null!;
    [Bound] private InfamyLimit m_minimumInfamy = null!;
    [Bound] private ControlGroup m_create = null!;
    [Bound] private PriceLabel m_createPrice = null!;

    /// <summary>Shows the guild's name above its picture while the player types.</summary>
    [Bound] private Label m_sign = null!;
    [Bound] private SceneObject m_tagSign = null!;
    [Bound] private Label m_tagText = null!;
    /// <summary>
    /// The texts whose present content needs no further approval. An edit takes a text out until a
    /// new reply puts it back.
    /// </summary>
    private readonly HashSet<GuildText> m_serverValid = [];
    /// <summary>
    /// The check that was last started for each text, kept so that the next edit can stop it.
    /// </summary>
    private readonly Dictionary<GuildText, Routine> m_checks = [];

    public static CreateGuildDialog Create() => GetInstance<CreateGuildDialog>(DialogAssets.Require(nameof(CreateGuildDialog)));

    protected override void OnCreate()
    {
        m_tag.Field.Filter = (_, _, letter) => GuildRules.ToTagLetter(letter) ?? '\0';
        m_type.OnChanged.AddListener(UpdateCreate);
    }

    protected override void OnEnable()
    {
        m_createPrice.Prepare(StaticData.GetConfigInt("GUILD_FOUNDING_FEE"), ResourceType.Type.SC_CREW, overrideColor: true);
        // One message type answers for all three texts, and a request fills in just one of them.
        // The Specified flags tell which verdicts the reply really contains, so the others stay as
        // they are.
        this.Listen<GuildNameAvailability>(answer =>
        {
            if (answer.guild_name_availableSpecified)
                SetServerValid(m_name, answer.guild_name_available);
            if (answer.guild_tag_availableSpecified)
                SetServerValid(m_tag, answer.guild_tag_available);
            if (answer.guild_description_availableSpecified)
                SetServerValid(m_description, answer.guild_description_available);
        });
        this.Listen(GroupController.OnGroupJoined, _ =>
        {
            // Another guild has accepted the player meanwhile.
            Pop();
        });
        foreach (var (text, check) in ((GuildText, Action)[])[(m_name, OnNameChanged), (m_tag, OnTagChanged), (m_description, OnDescriptionChanged)])
        {
            // An approved text gets its good verdict again and an empty one gets none. A text with
            // content but no approval goes through its change handler, which starts a new check.
            if (m_serverValid.Contains(text) || text.Text.Length == 0)
                text.ShowVerdict(text.Text.Length > 0 ? true : null);
            else
                // Another dialog covered this one when the reply came or the request was due.
                check();
        }
        // An empty description needs no check by the server.
        if (m_description.HasLength && m_description.Text.Length == 0)
            m_serverValid.Add(m_description);
        if (m_name.Text.Length == 0)
        {
            m_name.Field.SharesEscape = true;
            m_name.Field.Activate();
        }
        ShowSign();
        UpdateCreate();
    }

    /// <summary>
    /// The checks aren't kept for later. OnEnable starts new ones for texts that still lack
    /// approval.
    /// </summary>
    protected override void OnDisable() => m_checks.Clear();

    private void ShowSign()
    {
        m_sign.SetText(() => m_name.Text.Length > 0 ? m_name.Text : Localization.Instance.Get("MT_GUILD_OWN_FLAG"));
        m_tagSign.Active = m_tag.Text.Length > 0;
        m_tagText.Text = m_tag.Text;
    }

    private void SetServerValid(GuildText text, bool isGood)
    {
        if (isGood)
            m_serverValid.Add(text);
        else
            m_serverValid.Remove(text);
        // The server's approval isn't enough for a good verdict: the text must also have an
        // allowed length.
        text.ShowVerdict(isGood && text.HasLength);
        UpdateCreate();
    }

    /// <summary>
    /// Needs all three texts to have a valid length and the server's approval, and an infamy limit
    /// that isn't null. A limit of 0 is enough.
    /// </summary>
    private void UpdateCreate() => UIUtils.SetInteractable(m_create,
        new[] { m_name, m_tag, m_description }.All(text => text.HasLength && m_serverValid.Contains(text)) && m_minimumInfamy.Value != null);

    public void OnNameChanged()
    {
        // Cleaning comes before CheckLater, so that the length, the sign and the request are all
        // based on the cleaned name.
        if (GuildRules.RemoveForbidden(m_name.Text) is var clean && clean != m_name.Text)
            m_name.Text = clean;
        CheckLater(m_name, text => new CheckGuildNameAvailability { guild_name = text });
    }

    public void OnTagChanged() => CheckLater(m_tag, text => new CheckGuildNameAvailability { guild_tag = text });

    public void OnDescriptionChanged() => CheckLater(m_description, text => new CheckGuildNameAvailability { guild_description = text });

    public void OnInfamyChanged()
    {
        m_minimumInfamy.ShowVerdict();
        UpdateCreate();
    }

    private void CheckLater(GuildText text, Func<string, CheckGuildNameAvailability> makeRequest)
    {
        // The approval belonged to the text before the edit. Without this the button could stay
        // enabled for a text that the server hasn't seen.
        m_serverValid.Remove(text);
        text.ShowLength();
        text.ShowVerdict(null);
        ShowSign();
        // Each edit starts the wait anew. Three letters typed 0.4 seconds apart lead to one
        // request, a second after the last of them.
        if (m_checks.Remove(text, out var running))
            running.Stop();
        // While the dialog is off no check is started. OnEnable makes up for it.
        if (IsOn)
            m_checks[text] = StartRoutine(Check(text, makeRequest));
        UpdateCreate();
    }

    private static IEnumerator Check(GuildText text, Func<string, CheckGuildNameAvailability> makeRequest)
    {
        // The text is read after the wait, so the request carries what is in the field by then. A
        // text of the wrong length gets a bad verdict here without a request.
        yield return Wait.Seconds(1);
        if (text.HasLength)
            GroupController.CheckName(makeRequest(text.Text));
        else
            text.ShowVerdict(false);
    }

    public void CreateGuild() => ZorthResources.Spend(() =>
    {
        // The texts are copied into the properties before the fields are emptied below.
        var properties = new Group.Properties { name = m_name.Text, tag = m_tag.Text, description = m_description.Text, flags = m_type.Flags };
        // With a limit of 0, or if the rules have no infamy limit, minimum_infamy is left unset.
        if (GuildRules.HasInfamyLimit && m_minimumInfamy.Value is > 0 and var least)
            properties.minimum_infamy = least;
        GroupController.CreateGuild(properties);
        m_name.Text = m_tag.Text = m_description.Text = "";
        m_serverValid.Clear();
        Close();
    }, null, m_createPrice.Cost ?? default);
}
