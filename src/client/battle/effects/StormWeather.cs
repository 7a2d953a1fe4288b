using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Shows rain round the point that the camera looks at while that is inside the storm.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class StormWeather : Behaviour
{
    /// <summary>The strength of the storm from which on it rains.</summary>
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

    /// <summary>Stops the rain. Drops in the air still fall.</summary>
    private void Stop()
    {
        foreach (var drops in m_rain?.GetAllInChildren<Particles>(true) ?? [])
            drops.Stop();
        m_rain = null;
    }
}
