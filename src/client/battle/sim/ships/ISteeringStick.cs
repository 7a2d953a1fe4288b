using System.Numerics;

namespace Zorth.Client.Battle.Sim;

/// <summary>The stick on the screen, which also shows what the assistant steers.</summary>
public interface ISteeringStick
{
    /// <summary>The player steers, not the assistant.</summary>
    bool IsManual { get; set; }

    void SetTargetDirection(float turning, float throttle, Vector3 worldDirection);
}
