using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>While the chat's sheet covers the harbour's left side, the eye turns so that the own ship lies in what is left, and what would be cut in two goes.</summary>
public sealed class BesideChat : Behaviour
{
    private const float Turn = 13;

    [Bound] private Transform m_eye = null!;
    [Bound] private List<SceneObject> m_hidden = [];
    private float m_openness;

    protected override void OnUpdate()
    {
        // A room with a place of its own for the eye gives the old one back, turned as it was taken.
        if (ChatUI.Instance is not { } chat || chat.Openness == m_openness || m_eye.Object.Parent?.Children.Any(o => o.Active && o.Get<CameraPlace>() != null) == true)
            return;
        var wasOpen = m_openness > 0;
        m_eye.LocalAngles = m_eye.LocalAngles with { Y = m_eye.LocalAngles.Y - Turn * (chat.Openness - m_openness) };
        m_openness = chat.Openness;
        if (wasOpen == m_openness > 0)
            return;
        foreach (var o in m_hidden)
            o.Active = m_openness <= 0;
    }
}
