using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>A tab at the side of the chat, which opens a page. A click on the tab of the open page closes the chat.</summary>
public sealed class ChatTabButton : DialogTabButtonBase, IPointerClick
{
    private const float Width = 132, ChosenWidth = 150;

    [Bound] private Sprite m_active = null!;
    [Bound] private Sprite m_inactive = null!;
    [Bound] private DialogTab m_page = null!;

    public override void SetActive(bool active)
    {
        base.SetActive(active);
        // Also called while the scene is being destroyed.
        if (!TryGet<Image>(out var image))
            return;
        image.Sprite = active ? m_active : m_inactive;
        Object.Rect.SetWidth(active ? ChosenWidth : Width);
    }

    public void OnPointerClick(PointerEvent e)
    {
        // The second click of a double click must not close the page.
        if (e.ClickCount > 1 || ChatUI.Instance is not { } chat)
            return;
        var sound = Require<ButtonSound>();
        sound.Event = chat.SelectedTab == m_page ? "ui/ui_back" : "ui/ui_select";
        sound.PlaySound();
        chat.SelectTab(m_page);
    }
}
