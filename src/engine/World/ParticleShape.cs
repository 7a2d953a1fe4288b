namespace Zorth.Engine;

/// <summary>Where particles begin and where they fly: along the object's forward direction, or outwards.</summary>
public enum ParticleShape
{
    /// <summary>From a disc, forward, spread by an angle.</summary>
    Cone,

    /// <summary>From within a ball, outwards.</summary>
    Ball,

    /// <summary>From a ring on the ground, outwards.</summary>
    Ring,

    /// <summary>From within a box, forward.</summary>
    Box,

    /// <summary>From a mesh's surface, along its normals.</summary>
    Mesh,
}
