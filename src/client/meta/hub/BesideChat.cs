using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Hub;

/// <summary>While the chat covers the left side of the harbour, turns the camera so that the player's ship stays visible, and hides what would be partly covered.</summary>
public sealed class BesideChat : Behaviour
{
    /// <summary>In degrees.</summary>
    private const float Turn = 13;

    [Bound] private Transform m_eye = null!;
    [Bound] private List<SceneObject> m_hidden = [];
    private float m_openness;

    protected override void OnUpdate()
    {
        // Not while another screen has moved the camera: that one restores its angle later.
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
