using System.Collections;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Guilds;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lists guilds that the player can join: suggestions of the server, or the results of a search.</summary>
public sealed class JoinGuildView : Behaviour
{
    [Bound] private InputField m_search = null!;
    [Bound] private SceneObject m_results = null!;
    [Bound] private GuildEntry m_entry = null!;
    [Bound] private SceneObject m_none = null!;
    [Bound] private SceneObject m_loading = null!;
    [Bound] private PriceLabel m_fee = null!;
    private Routine? m_pending;

    protected override void OnCreate()
    {
        // A longer text finds nothing, and may be too long to be sent.
        m_search.Limit = GuildRules.MaxLength(GuildRules.Name);
        this.Listen<GuildSearchResults>(Show);
    }

    protected override void OnEnable()
    {
        m_fee.Prepare(StaticData.GetConfigInt("GUILD_FOUNDING_FEE"), Data.ResourceType.Type.SC_CREW, overrideColor: true);
        // Also if the page was closed before the results came.
        if (m_search.Text.Length == 0 || m_loading.Active)
            StartRoutine(Search(0));
    }

    public void OnValueChange()
    {
        m_pending?.Stop();
        m_pending = StartRoutine(Search(1));
    }

    private IEnumerator Search(float delay)
    {
        m_loading.Active = true;
        yield return Wait.Seconds(delay);
        GroupController.Search(m_search.Text);
    }

    private void Show(GuildSearchResults message)
    {
        m_loading.Active = false;
        m_results.DestroyChildren();
        foreach (var guild in message.guilds)
        {
            var entry = m_entry.Object.Copy(m_results).Require<GuildEntry>();
            entry.Object.Active = true;
            entry.Prepare(guild);
        }
        m_none.Active = message.guilds.Count == 0;
        m_results.GetInParents<ScrollView>()?.VerticalPosition = 1;
    }

    public void FoundGuild() => CreateGuildDialog.Create().Show();
}
