namespace Zorth.Engine;

/// <summary>Where new particles appear and in which direction they fly.</summary>
public enum ParticleShape
{
    /// <summary>From a disc, along the object's forward direction, spread by an angle.</summary>
    Cone,

    /// <summary>From within a ball, outwards.</summary>
    Ball,

    /// <summary>From a ring on the ground, outwards.</summary>
    Ring,

    /// <summary>From within a box, along the object's forward direction.</summary>
    Box,

    /// <summary>From a mesh's surface, along its normals.</summary>
    Mesh,
}
