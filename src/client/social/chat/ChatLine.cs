using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>The line above the harbour's doors: what was said last, and how much waits. It opens the chat there.</summary>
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
        var newest = chat.NewestLine;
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
        // A line of the server's may be coloured in the chat; here there is one colour.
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
