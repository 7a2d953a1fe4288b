using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>Finds a captain by the tag on the card.</summary>
public sealed class SearchPlayerDialog : Dialog
{
    [Bound] private InputField m_searchBox = null!;
    [Bound] private SceneObject m_error = null!;
    private string m_previousSearch = "";

    public static SearchPlayerDialog Create() => GetInstance<SearchPlayerDialog>(DialogAssets.Require(nameof(SearchPlayerDialog)));

    protected override void OnEnable()
    {
        if (!IsBeingRestored)
            m_searchBox.Text = m_previousSearch = "";
        m_searchBox.SharesEscape = true;
        m_searchBox.Activate();
        // Whoever looks for another one just types.
        m_searchBox.SelectAll();
        m_error.Active = false;
        this.Listen<PlayerTagSearchResult>(OnPlayerTagSearchResult);
    }

    public void Search()
    {
        if (m_searchBox.Text == m_previousSearch)
            return;
        m_previousSearch = m_searchBox.Text;
        m_error.Active = false;
        SocialController.Find(m_previousSearch.ToUpperInvariant());
    }

    private void OnPlayerTagSearchResult(PlayerTagSearchResult msg)
    {
        m_error.Active = !msg.user_idSpecified;
        if (msg.user_idSpecified)
            People.Show(msg.user_id);
    }
}
