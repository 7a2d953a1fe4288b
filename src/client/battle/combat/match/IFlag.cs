using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>A team's flag in the world. The template "Flag" has one.</summary>
public interface IFlag
{
    SceneObject Object { get; }

    /// <summary>The ship that carries it; null for none.</summary>
    Transform? AnchoredTo { get; set; }

    /// <summary>The position that it moves to while nobody carries it.</summary>
    Vector3 TargetPosition { get; set; }

    /// <summary>Sets its position and team. Called once, before it appears.</summary>
    void Prepare(float x, float z, uint team);
}
