using System.Numerics;

namespace Zorth.Engine;

/// <summary>From where something is painted: a camera's matrices, or a canvas's with the opacity that its groups give.</summary>
internal readonly record struct DrawView(Camera? Camera, Matrix4x4 ViewProjection, Vector3 Right, Vector3 Up, Vector3 Eye, float Opacity, bool IsMirror = false);
