using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Meta.Leagues;

/// <summary>The leagues as pillars in the harbour's water, each behind its card. Whatever lies in the harbour makes room while they are shown.</summary>
public sealed class LeaguePillars : Behaviour
{
    private const float Step = 0.183f;

    /// <summary>Where they stand: the lowest top, and the distance from the harbour's middle.</summary>
    [Bound] private Vector3 m_first = new(0, 0.06f, -0.2f);
    private readonly List<SceneObject> m_pillars = [];

    protected override void OnDisable() => Clear();

    private void Clear()
    {
        foreach (var pillar in m_pillars)
            SceneExtensions.SafeDestroy(pillar);
        m_pillars.Clear();
    }

    public void Show(IEnumerable<Colour> colours)
    {
        Clear();
        foreach (var colour in colours)
        {
            var pillar = SceneObject.Create("Pillar");
            pillar.AddComponent<ModelRenderer>(model => (model.Model, model.Colours) = ("pillar", "paint=#" + colour.ToHexString()[..6]));
            m_pillars.Add(pillar);
        }
    }

    /// <summary>Puts a pillar behind a point of the screen.</summary>
    /// <param name="width">How wide it looks, as a share of the screen's height.</param>
    public void Place(int index, float screenX, float width)
    {
        if (index >= m_pillars.Count || Camera.Main is not { } eye)
            return;
        var place = m_first with { Y = m_first.Y + Step * index };
        // As far to the side as the point lies, at the pillar's distance.
        var (here, there) = (eye.WorldToScreen(place), eye.WorldToScreen(place + Vector3.UnitX));
        var scale = width * Device.ScreenHeight / (there.X - here.X) / 0.62f;
        place.X = (screenX - here.X) / (there.X - here.X);
        m_pillars[index].Transform.Position = place;
        m_pillars[index].Transform.LocalScale = new Vector3(scale);
    }
}
