using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Marks the point of a ship that others must see to see the ship.</summary>
public sealed class VisibilityPoint : Component;
