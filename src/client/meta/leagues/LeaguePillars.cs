using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Meta.Leagues;

/// <summary>Shows a pillar in the harbour's water for each league, behind the league's card in the dialog.</summary>
public sealed class LeaguePillars : Behaviour
{
    private const float Step = 0.183f;

    /// <summary>The position of the first pillar's top.</summary>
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

    /// <summary>Places a pillar behind a point of the screen.</summary>
    /// <param name="width">The pillar's width on the screen, as a share of the screen's height.</param>
    public void Place(int index, float screenX, float width)
    {
        if (index >= m_pillars.Count || Camera.Main is not { } eye)
            return;
        var place = m_first with { Y = m_first.Y + Step * index };
        // Measures how wide one unit is on the screen at the pillar's distance.
        var (screenPlace, oneUnitBeside) = (eye.WorldToScreen(place), eye.WorldToScreen(place + Vector3.UnitX));
        var scale = width * Device.ScreenHeight / (oneUnitBeside.X - screenPlace.X) / 0.62f;
        place.X = (screenX - screenPlace.X) / (oneUnitBeside.X - screenPlace.X);
        m_pillars[index].Transform.Position = place;
        m_pillars[index].Transform.LocalScale = new Vector3(scale);
    }
}
