/*
 * Sends the typed tag through SocialController and waits for a PlayerTagSearchResult message. A
 * hit opens the profile through People, while a miss shows the error and selects the text for
 * another try.
 */
using Zorth.Client.Net;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Players;

/// <summary>Finds a player by the tag that their profile shows, and opens the profile.</summary>
public sealed class SearchPlayerDialog : Dialog
{
    [Bound] private InputField m_searchBox = null!;
    [Bound] private SceneObject m_error = null!;

    public static SearchPlayerDialog Create() => GetInstance<SearchPlayerDialog>(DialogAssets.Require(nameof(SearchPlayerDialog)));

    protected override void OnEnable()
    {
        // A restored dialog keeps the tag that was typed before.
        if (!IsBeingRestored)
            m_searchBox.Text = "";
        m_searchBox.SharesEscape = m_searchBox.IsOnlyField = true;
        SelectText();
        m_error.Active = false;
        this.Listen<PlayerTagSearchResult>(OnPlayerTagSearchResult);
    }

    /// <summary>Selects the text, so that the player can type another tag at once.</summary>
    private void SelectText()
    {
        m_searchBox.Activate();
        m_searchBox.SelectAll();
    }

    public void Search()
    {
        // The old error goes at once, since the reply to this search comes later as a message. An
        // empty box sends nothing and only gets the focus back.
        m_error.Active = false;
        if (m_searchBox.Text.Length == 0)
            SelectText();
        else
            SocialController.FindByTag(m_searchBox.Text.ToUpperInvariant());
    }

    private void OnPlayerTagSearchResult(PlayerTagSearchResult msg)
    {
        m_error.Active = !msg.user_idSpecified;
        if (msg.user_idSpecified)
            People.Show(msg.user_id);
        else
            SelectText();
    }
}
