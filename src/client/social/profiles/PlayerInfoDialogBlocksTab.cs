/*
 * Fetches the block list page by page and shows it in a recycling scroll view. Enabling a dirty
 * tab asks for page 0; after that OnUpdate asks for the next page whenever the last one has
 * arrived and the view is at its end. The two page numbers carry this state: equal means idle,
 * different means waiting or finished. Blocking or unblocking changes the shown list directly and
 * resets both numbers, so paging starts over.
 */
using Zorth.Client.Net;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Profiles;

/// <summary>The profile's page that lists the players whom the local one has blocked. More are loaded as the list is scrolled.</summary>
public sealed class PlayerInfoDialogBlocksTab : DialogTab
{
    private const float End = 0.01f;

    [Bound] private RecyclingScroll m_scrollRect = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private SceneObject m_noBlockedPlayers = null!;
    private readonly List<Friend> m_blockList = [];
    private int m_lastRequestedPage;
    private int m_lastReceivedPage = -1;
    private bool m_isDirty = true;

    protected override void OnCreate()
    {
        this.Listen<BlockList>(OnBlockList);
        this.Listen(SocialController.OnPlayerBlocked, friend => OnBlockChanged(friend, true));
        this.Listen(SocialController.OnPlayerUnblocked, friend => OnBlockChanged(friend, false));
        // Rows are filled by index from m_blockList, so each change to that list must be followed
        // by preparing the scroll view with the new count.
        m_scrollRect.OnPopulate += (row, index) => row.Require<BlockedPlayerEntry>().Prepare(m_blockList[index], this);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (!m_isDirty)
            return;
        m_isDirty = false;
        m_blockList.Clear();
        m_lastReceivedPage = -1;
        m_scrollRect.Prepare(0);
        RequestPage(0);
    }

    private void RequestPage(int page)
    {
        m_lastRequestedPage = page;
        m_loadingSpinner.Active = true;
        m_noBlockedPlayers.Active = false;
        SocialController.RequestBlockList((uint)page);
    }

    protected override void OnUpdate()
    {
        // After a reset both numbers are -1, so the next request is for page 0.
        if (m_lastRequestedPage == m_lastReceivedPage && m_scrollRect.VerticalPosition < End)
            RequestPage(m_lastRequestedPage + 1);
    }

    private void OnBlockList(BlockList msg)
    {
        // Drops late and repeated answers. After a reset to -1 no page number matches, so an
        // answer still on its way is ignored.
        if (msg.page != m_lastRequestedPage || msg.page == m_lastReceivedPage)
            return;
        m_loadingSpinner.Active = false;
        // Pages can overlap with entries already shown, as after a reset, so known players are
        // skipped by id.
        m_blockList.AddRange(msg.blocklist.Where(blocked => !m_blockList.Exists(known => known.info.id == blocked.info.id)));
        // An empty page means that there are no more.
        if (msg.blocklist.Count > 0)
            m_lastReceivedPage = (int)msg.page;
        // After an empty page the received number stays behind, for example 1 against a requested
        // 2, and that stops OnUpdate from asking further.
        Show();
    }

    private void Show()
    {
        m_noBlockedPlayers.Active = m_blockList.Count == 0;
        m_scrollRect.Prepare(m_blockList.Count, false);
        m_scrollRect.ForceUpdate(true);
    }

    private void OnBlockChanged(Friend friend, bool isBlocked)
    {
        // Set even when the tab is on: the list is patched now and loaded afresh at the next
        // enabling.
        m_isDirty = true;
        if (!IsOn)
            return;
        // Removing first prevents a second entry when the player is already listed, and also
        // resets the paging.
        BlockRemoved(friend.info.id);
        if (isBlocked)
            m_blockList.Add(friend);
        Show();
    }

    public void BlockRemoved(uint userID)
    {
        m_blockList.RemoveAll(blocked => blocked.info.id == userID);
        // The server's pages have changed with it, so they are requested again from the first.
        m_lastRequestedPage = m_lastReceivedPage = -1;
        Show();
    }
}
