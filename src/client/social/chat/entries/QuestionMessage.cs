using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>Something that wants an answer: yes or no.</summary>
public abstract class QuestionMessage : ChatMessage
{
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject m_buttonRoot = null!;

    protected void Show(string textId, bool canAnswer)
    {
        m_text.TextID = textId;
        m_buttonRoot.Active = canAnswer;
    }

    public abstract void Accept();

    public abstract void Reject();
}
