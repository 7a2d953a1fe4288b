/*
 * Edits a copy of the guild's properties in input fields and sends them on Submit. Prepare loads
 * the fields on enabling and again whenever the properties change, which replaces anything typed
 * but not sent. The submit button starts disabled, and each edit leads to SetSubmitAllowed, which
 * enables it only if all the input is usable.
 */
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lets officers change the guild's description and who can join.</summary>
public sealed class GuildOptionsDialog : MembersDialog
{
    [Bound] private Label m_name = null!;
    [Bound] private Label m_tag = null!;
    [Bound] private Image m_fort = null!;
    [Bound] private GuildText m_description = null!;
    [Bound] private GuildKinds m_type = null!;
    [Bound] private InfamyLimit m_minimumInfamy = null!;
    [Bound] private ControlGroup m_edit = null!;

    public static GuildOptionsDialog Create() => GetInstance<GuildOptionsDialog>(DialogAssets.Require(nameof(GuildOptionsDialog)));

    protected override void OnCreate()
    {
        base.OnCreate();
        // Choosing a kind needs no verdict of its own, so it goes straight to the check that the
        // text fields reach through their validation methods.
        m_type.OnChanged.AddListener(SetSubmitAllowed);
    }

    protected override void OnEnable()
    {
        this.Listen(GroupController.OnGroupPropertiesChanged, _ => Prepare());
        Prepare();
    }

    private void Prepare()
    {
        if (GroupController.Instance?.GuildInfo is not { } guild)
            return;
        (m_name.Text, m_tag.Text) = (guild.properties.name, guild.properties.tag);
        GuildLook.ShowFort(m_fort, guild.Group);
        m_description.Text = guild.properties.description;
        m_description.ShowVerdict(null);
        m_minimumInfamy.Value = guild.properties.minimum_infamy;
        m_minimumInfamy.ShowVerdict();
        m_type.Prepare(guild.properties.flags);
        // Nothing has been edited yet. This comes last so that it holds even if filling the fields
        // has enabled the button.
        UIUtils.SetInteractable(m_edit, false);
    }

    /// <summary>
    /// A null limit means that the field has no usable number, which is different from a limit of
    /// 0.
    /// </summary>
    private void SetSubmitAllowed() => UIUtils.SetInteractable(m_edit, m_description.HasLength && m_minimumInfamy.Value != null);

    public void ValidateDescription()
    {
        m_description.ShowLength();
        // False marks the text as bad and null removes the mark, so a good length is not specially
        // confirmed.
        m_description.ShowVerdict(m_description.HasLength ? null : false);
        SetSubmitAllowed();
    }

    public void ValidateInfamyLimit()
    {
        m_minimumInfamy.ShowVerdict();
        SetSubmitAllowed();
    }

    /// <summary>Sends the changes to the server, whose reply then updates the guild.</summary>
    public void Submit()
    {
        if (GroupController.Instance?.GuildInfo is not { } guild)
            return;
        UIUtils.SetInteractable(m_edit, false);
        // The limit is always sent, while description and flags are set only if they differ from
        // the guild's current ones.
        var change = new Group.Properties { minimum_infamy = m_minimumInfamy.Value ?? 0 };
        if (m_description.Text != guild.properties.description)
            change.description = m_description.Text;
        if (m_type.Flags != guild.properties.flags)
            change.flags = m_type.Flags;
        GroupController.SetProperties(change);
        Pop();
    }
}
