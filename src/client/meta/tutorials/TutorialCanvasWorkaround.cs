using Zorth.Engine;

namespace Zorth.Client.Meta.Tutorials;

/// <summary>Draws an element in front of the dimming, as long as this component exists. Does nothing if the element has a canvas of its own.</summary>
public sealed class TutorialCanvasWorkaround : Behaviour
{
    private Canvas? m_layer;

    public int SortOrder { get; set; }

    /// <summary>Whether the element is in front now. Switched off while a dialog covers the screen.</summary>
    public bool IsLifted
    {
        set
        {
            if (m_layer == null || value == m_layer.HasOwnOrder)
                return;
            if (value)
                m_layer.Order = SortOrder;
            else
                m_layer.UseTreeOrder();
        }
    }

    protected override void OnStart()
    {
        if (Get<Canvas>() != null)
            return;
        m_layer = Object.AddComponent<Canvas>();
        m_layer.Order = SortOrder;
    }

    protected override void OnDestroy() => m_layer?.Destroy();
}
