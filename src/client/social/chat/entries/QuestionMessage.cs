using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Base of messages that the player can accept or decline.</summary>
public abstract class QuestionMessage : ChatMessage
{
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject m_buttonRoot = null!;

    /// <summary>Shows a text, and the two buttons if the player can still answer.</summary>
    protected void Show(string textId, bool canAnswer)
    {
        m_text.TextID = textId;
        m_buttonRoot.Active = canAnswer;
    }

    public abstract void Accept();

    public abstract void Reject();
}
