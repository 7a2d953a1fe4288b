using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Events;

/// <summary>A picture with a title and a text that explain a part of an event.</summary>
public sealed class EventInfoEntry : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_description = null!;

    public void Prepare(EventClientData.EventInfo page)
    {
        UIUtils.SetSprite(m_icon, page.icon);
        m_title.SetTextAndArguments(page.title);
        m_description.SetTextAndArguments(page.description);
    }
}
