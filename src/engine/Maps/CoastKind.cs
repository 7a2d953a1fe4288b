namespace Zorth.Engine;

/// <summary>The material of a coast, which decides what it stops.</summary>
public enum CoastKind
{
    /// <summary>Steps of rock that rise from the water; stops ships, shells and sight.</summary>
    Cliff,

    /// <summary>Sand before rock: stops ships; shells and sight only at the rock.</summary>
    Beach,

    /// <summary>Bare stone: stops ships, shells and sight.</summary>
    Rock,

    /// <summary>Low stones in foam: stops ships only.</summary>
    Reef,
}
