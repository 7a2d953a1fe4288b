using Zorth.Client.Battle.Sim;

namespace Zorth.Client.Battle.Combat;

/// <summary>Something on the screen that stands for a ship: taps on it are taps on the ship.</summary>
public interface IShipMark
{
    Boat Boat { get; }
}
