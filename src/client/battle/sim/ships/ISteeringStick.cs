using System.Numerics;

namespace Zorth.Client.Battle.Sim;

/// <summary>The steering stick on the screen, which also shows how the co-pilot steers.</summary>
public interface ISteeringStick
{
    /// <summary>Whether the player steers, not the co-pilot.</summary>
    bool IsManual { get; set; }

    /// <summary>Shows how the co-pilot steers.</summary>
    void SetTargetDirection(float turning, float throttle, Vector3 worldDirection);
}
