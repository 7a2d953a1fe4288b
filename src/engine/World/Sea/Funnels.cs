/*
 * Searches the models below its object once at the start and parents one effect to each child
 * named "Funnel".
 */
namespace Zorth.Engine;

/// <summary>Adds smoke to every funnel of a ship's model.</summary>
public sealed class Funnels : Behaviour
{
    [Bound] private string m_effect = "FunnelSmoke";

    protected internal override void OnStart()
    {
        // Gathered before spawning, because each effect changes the hierarchy being searched.
        var funnels = new List<SceneObject>();
        foreach (var model in GetAllInChildren<ModelRenderer>(true))
            funnels.AddRange(model.Object.Children.Where(c => c.Name == "Funnel"));
        foreach (var funnel in funnels)
            Effects.Spawn(m_effect, default, null, funnel);
    }
}
