/*
 * Shows a survey's invitation and hands its id to ChatController when the player opens it. The
 * button works once per call of Prepare: OpenSurvey hides it, and Prepare shows it again.
 */
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>An invitation to a survey, with a button that opens it.</summary>
public sealed class SurveyMessage : ChatMessage
{
    [Bound] private Label m_sender = null!;
    [Bound] private Label m_message = null!;
    [Bound] private SceneObject m_button = null!;
    private uint m_surveyID;

    public void Prepare(long timestamp_utc, Func<string> sender, Func<string> message, bool richText, uint surveyId)
    {
        (m_message.Rich, m_surveyID) = (richText, surveyId);
        m_sender.SetText(sender);
        m_message.SetText(message);
        m_button.Active = true;
        Prepare(timestamp_utc);
    }

    public void OpenSurvey()
    {
        m_button.Active = false;
        ChatController.OpenSurvey(m_surveyID);
    }
}
