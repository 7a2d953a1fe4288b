using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Rain and spindrift wherever one looks within the storm.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class StormWeather : Behaviour
{
    /// <summary>It begins to rain where the storm is this strong.</summary>
    private const float RainsFrom = 0.35f;

    private SceneObject? m_rain;

    protected override void OnLateUpdate()
    {
        if (SimpleCamera.Instance is not { } camera)
            return;
        var place = camera.LookAtCurrent with { Y = 0 };
        if (Storm.At(place.X, place.Z) < RainsFrom)
            Stop();
        else if (m_rain.IsAlive())
            m_rain.Transform.Position = place;
        else
            m_rain = Effects.Spawn("Storm", place);
    }

    protected override void OnDisable() => Stop();

    /// <summary>What is in the air still falls.</summary>
    private void Stop()
    {
        foreach (var drops in m_rain?.GetAllInChildren<Particles>(true) ?? [])
            drops.Stop();
        m_rain = null;
    }
}
