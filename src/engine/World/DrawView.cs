using System.Numerics;

namespace Zorth.Engine;

/// <summary>The point of view for drawing something: the matrices of a camera, or those of a canvas with its opacity.</summary>
internal readonly record struct DrawView(Camera? Camera, Matrix4x4 ViewProjection, Vector3 Right, Vector3 Up, Vector3 Eye, float Opacity, bool IsMirror = false);
