using Zorth.Client.Net;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Players;

/// <summary>Finds a captain by the tag on the card.</summary>
public sealed class SearchPlayerDialog : Dialog
{
    [Bound] private InputField m_searchBox = null!;
    [Bound] private SceneObject m_error = null!;

    public static SearchPlayerDialog Create() => GetInstance<SearchPlayerDialog>(DialogAssets.Require(nameof(SearchPlayerDialog)));

    protected override void OnEnable()
    {
        if (!IsBeingRestored)
            m_searchBox.Text = "";
        m_searchBox.SharesEscape = true;
        m_searchBox.Activate();
        // Whoever looks for another one just types.
        m_searchBox.SelectAll();
        m_error.Active = false;
        this.Listen<PlayerTagSearchResult>(OnPlayerTagSearchResult);
    }

    public void Search()
    {
        m_error.Active = false;
        SocialController.Find(m_searchBox.Text.ToUpperInvariant());
    }

    private void OnPlayerTagSearchResult(PlayerTagSearchResult msg)
    {
        m_error.Active = !msg.user_idSpecified;
        if (msg.user_idSpecified)
            People.Show(msg.user_id);
    }
}
