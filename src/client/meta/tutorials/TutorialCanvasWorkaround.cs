using Zorth.Engine;

namespace Zorth.Client.Meta.Tutorials;

/// <summary>Lifts a part of a screen above the dimming, for as long as it is there. What has a layer of its own keeps its place.</summary>
public sealed class TutorialCanvasWorkaround : Behaviour
{
    private Canvas? m_layer;

    public int SortOrder { get; set; }

    /// <summary>A dialog may cover the screen meanwhile.</summary>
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
