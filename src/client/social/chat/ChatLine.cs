using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>Shows the newest chat message at the edge of the harbour's screen, and the number of unread ones. A click opens the chat with that message.</summary>
public sealed class ChatLine : Behaviour
{
    [Bound] private Label m_sender = null!;
    [Bound] private Label m_text = null!;
    [Bound] private CountBubble m_count = null!;
    private GroupMessage? m_shown;

    protected override void OnEnable() => Show(m_shown);

    protected override void OnUpdate()
    {
        if (ChatController.Instance is not { } chat)
            return;
        var newest = chat.NewestMessage;
        if (newest != m_shown)
            Show(newest);
        if (chat.UnreadCount is var count && count != m_count.Count)
            m_count.Count = count;
    }

    private void Show(GroupMessage? message)
    {
        m_shown = message;
        m_sender.Object.Active = message != null;
        m_sender.SetText(() => message == null ? "" : ChatEntries.NameOf(message, GroupAddress.FromRepr(message.sender)));
        // Without the colours that a message of the server may have.
        m_text.SetText(() => message?.allow_rich_text == true ? Markup.Strip(TextOf(message)) : TextOf(message));
    }

    private static string TextOf(GroupMessage? message) => message switch
    {
        { chat: { } said } => Localization.GetLocalisedString(said.translations, said.text),
        { donation: { } present } => Localization.Instance.Get(Localization.GetLocalisedString(present.translations, present.text ?? "")),
        _ => Localization.Instance.Get("MB_CHAT"),
    };

    public void Clicked() => ChatController.Instance?.OpenNewest();
}
