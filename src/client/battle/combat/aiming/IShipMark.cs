using Zorth.Client.Battle.Sim;

namespace Zorth.Client.Battle.Combat;

/// <summary>Something on the screen that stands for a ship: a click on it counts as a click on the ship.</summary>
public interface IShipMark
{
    Boat Boat { get; }
}
