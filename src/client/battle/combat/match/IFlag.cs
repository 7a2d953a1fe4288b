using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>A flag in the world; "Flag" carries one.</summary>
public interface IFlag
{
    SceneObject Object { get; }

    /// <summary>The ship that carries it.</summary>
    Transform? AnchoredTo { get; set; }

    /// <summary>Where it glides to while nobody carries it.</summary>
    Vector3 TargetPosition { get; set; }

    /// <summary>Told once, before it appears.</summary>
    void Prepare(float x, float z, uint team);
}
