using Zorth.Client.Accounts;
using Zorth.Engine;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Social.Chats;

/// <summary>
/// The part that shows the messages. Only those in or near the visible part of the list have a view: it comes from a pool, and returns there when the
/// message is scrolled away. The view of the newest message is the first child, at the bottom.
/// </summary>
public partial class ChatWindow
{
    private readonly record struct Shown(GroupMessage Message, ChatMessage View);

    /// <summary>How far below the visible part newer messages have views, as a multiple of the window's height.</summary>
    [Bound] public float LEADING_MESSAGE_SPACE = 0.5f;
    /// <summary>How far above the visible part older messages have views, as a multiple of the window's height.</summary>
    [Bound] public float TAILING_MESSAGE_SPACE = 0.5f;

    /// <summary>If the player has scrolled up by more than this share of the window's height, a new message doesn't move the list.</summary>
    private const float ScrolledUpFrom = 0.25f;

    /// <summary>Only messages that are not older than so many seconds appear with an animation.</summary>
    private const long AnimatedSeconds = 3;

    private readonly Dictionary<Type, GameObjectPool> m_pools = [];

    /// <summary>The messages that have a view, from the oldest to the newest.</summary>
    private readonly List<Shown> m_shown = [];
    private LineLayout? m_lines;

    /// <summary>The language of the shown messages.</summary>
    private string? m_language;

    private float Spacing => (m_lines ??= m_scrollRect.Content!.Object.Require<LineLayout>()).Spacing;

    private int IndexOf(GroupMessage msg) => m_messages.BinarySearch(msg, GroupMessageComparer.Instance);

    private void UpdateViews()
    {
        if (m_messages.Count == 0)
            return;
        if (m_language != Localization.Instance.Locale)
            RecreateViews();
        var (content, view) = (m_scrollRect.Content!, m_scrollRect.Viewport.Height);
        // How far the content reaches beyond the window's foot and head.
        var newer = -content.AnchoredPosition.Y;
        var older = content.Height - newer - view;
        RequestOlder(older, content.Height - view);
        var changed = FillGaps();
        if (ShowFirst())
            (newer, older, changed) = (0, HeightOf(m_shown[0].View) - view, true);
        changed |= ShowOlder(view, ref newer, ref older);
        changed |= ShowNewer(view, ref newer, ref older);
        if (changed)
            Layout.RebuildNow(content.Object);
    }

    /// <summary>Scrolls to the newest message, after the player has sent one.</summary>
    private void GoToNewest()
    {
        if (-m_scrollRect.Content!.AnchoredPosition.Y <= m_scrollRect.Viewport.Height * ScrolledUpFrom)
            return;
        m_scrollRect.StopMovement();
        ReleaseAll();
    }

    private void ReleaseAll()
    {
        while (m_shown.Count > 0)
            Release(m_shown.Count - 1);
    }

    /// <summary>Replaces all views, because the player has chosen another language.</summary>
    private void RecreateViews()
    {
        m_language = Localization.Instance.Locale;
        for (var i = m_shown.Count - 1; i >= 0; i--)
        {
            var (message, old) = m_shown[i];
            var place = old.Object.SiblingIndex;
            Release(i);
            if (CreateMessage(message) is not { } view)
                continue;
            view.Object.SiblingIndex = place;
            m_shown.Insert(i, new Shown(message, view));
        }
        Layout.RebuildNow(m_scrollRect.Content!.Object);
    }

    private void RequestOlder(float older, float hidden)
    {
        if (m_shown.Count > 0 && older <= 0.01f * Math.Max(hidden, 0) + 0.1f && m_shown[0].Message == m_messages[0]
            && m_firstReceivedMessageSequence is not (None or 0) && LoadMoreAvailable)
            LoadMoreMessages();
    }

    /// <summary>Adds the views of messages that were received later than the shown ones around them. True if there were any.</summary>
    private bool FillGaps()
    {
        if (m_shown.Count < 2)
            return false;
        var (first, last) = (IndexOf(m_shown[0].Message), IndexOf(m_shown[^1].Message));
        if (last - first + 1 <= m_shown.Count)
            return false;
        for (var place = 0; place < m_shown.Count; place++)
        {
            while (m_messages[first + place] is var missing && missing != m_shown[place].Message)
            {
                if (CreateOrRemove(missing) is not { } view)
                    continue;
                view.Object.SiblingIndex = m_shown[place].View.Object.SiblingIndex + 1;
                m_shown.Insert(place, new Shown(missing, view));
            }
        }
        return true;
    }

    /// <summary>If nothing is shown yet, adds the view of the newest message. True if it did.</summary>
    private bool ShowFirst()
    {
        while (m_shown.Count == 0 && m_messages.Count > 0)
        {
            if (CreateOrRemove(m_messages[^1]) is not { } view)
                continue;
            view.Object.MoveFirst();
            m_shown.Add(new Shown(m_messages[^1], view));
            m_scrollRect.Content!.AnchoredPosition = Vector2.Zero;
            return true;
        }
        return false;
    }

    /// <summary>Adds views at the top and removes distant ones at the bottom. True if there were any.</summary>
    /// <param name="view">The height of the window.</param>
    /// <param name="newer">How far the list reaches below the window.</param>
    /// <param name="older">How far the list reaches above the window.</param>
    private bool ShowOlder(float view, ref float newer, ref float older)
    {
        var changed = false;
        while (m_shown.Count > 0 && older < view * TAILING_MESSAGE_SPACE && m_shown[0].Message != m_messages[0])
        {
            changed = true;
            var leaving = HeightOf(m_shown[^1].View);
            if (m_shown.Count > 1 && newer - leaving > view * LEADING_MESSAGE_SPACE)
            {
                Release(m_shown.Count - 1);
                m_scrollRect.OffsetContent(new Vector2(0, leaving));
                newer -= leaving;
            }
            var message = m_messages[IndexOf(m_shown[0].Message) - 1];
            if (CreateOrRemove(message) is not { } made)
                continue;
            made.Object.MoveLast();
            m_shown.Insert(0, new Shown(message, made));
            older += HeightOf(made);
        }
        return changed;
    }

    /// <summary>As <see cref="ShowOlder"/>, the other way round.</summary>
    private bool ShowNewer(float view, ref float newer, ref float older)
    {
        var changed = false;
        while (m_shown.Count > 0 && m_shown[^1].Message is var last && m_messages[^1] is var newest && last != newest
            && (newer < view * LEADING_MESSAGE_SPACE || last.timestamp_utc == newest.timestamp_utc))
        {
            changed = true;
            var leaving = HeightOf(m_shown[0].View);
            if (m_shown.Count > 1 && older - leaving > view * TAILING_MESSAGE_SPACE)
            {
                Release(0);
                older -= leaving;
            }
            var message = m_messages[IndexOf(last) + 1];
            if (CreateOrRemove(message) is not { } made)
                continue;
            made.Object.MoveFirst();
            m_shown.Add(new Shown(message, made));
            if (!message.historical && made is HubChatMessage said && Account.Current.ServerTime - message.timestamp_utc < AnimatedSeconds)
                said.Grow();
            if (newer <= view * ScrolledUpFrom)
                continue;
            var height = HeightOf(made);
            m_scrollRect.OffsetContent(new Vector2(0, -height));
            newer += height;
        }
        return changed;
    }

    /// <summary>The height of a view, with the gap to the next one.</summary>
    private float HeightOf(ChatMessage view) => view.Object.Rect.Height + Spacing;

    /// <summary>Creates the view of a message. If that is impossible, removes the message, so that it isn't tried again in every frame.</summary>
    private ChatMessage? CreateOrRemove(GroupMessage msg)
    {
        if (CreateMessage(msg) is { } view)
            return view;
        m_messages.Remove(msg);
        Skip(msg);
        return null;
    }

    /// <summary>Takes a view of some type from its pool, to be filled with a message.</summary>
    internal T Take<T>() where T : ChatMessage
    {
        if (!m_pools.TryGetValue(typeof(T), out var pool))
        {
            var template = Content.Load<SceneObject>(typeof(T).Name) ?? throw new InvalidOperationException($"There is no template \"{typeof(T).Name}\"");
            m_pools[typeof(T)] = pool = new GameObjectPool(template, 0);
        }
        var view = pool.Alloc();
        if (view.Parent == null || view.Parent != m_scrollRect.Content!.Object)
            view.SetParent(m_scrollRect.Content!.Object);
        var message = view.Require<T>();
        m_taken = message;
        return message;
    }

    private ChatMessage? m_taken;

    /// <summary>Creates the view of a message and marks it as read; null if the message can't be shown.</summary>
    private ChatMessage? CreateMessage(GroupMessage msg)
    {
        m_taken = null;
        try
        {
            if (!ChatEntries.Fill(this, msg) || m_taken is not { } view)
            {
                Return(m_taken);
                return null;
            }
            view.Group = Group;
            MarkSeen(msg);
            var rect = view.Object.Rect;
            rect.SetWidth(m_scrollRect.Content!.Width);
            Layout.RebuildNow(rect);
            rect.SetHeight(Layout.Preferred(view.Object, 1));
            return view;
        }
        catch (Exception e)
        {
            // A message about something that this game doesn't know must not stop the others.
            Log.Warning($"A message in {Group} can't be shown: {e}");
            Return(m_taken);
            return null;
        }
    }

    private void Return(ChatMessage? view)
    {
        if (view != null)
            m_pools[view.GetType()].Free(view.Object, false);
    }

    private void Release(int place)
    {
        var view = m_shown[place].View;
        m_shown.RemoveAt(place);
        Return(view);
    }
}
