using Zorth.Engine;

namespace Zorth;

/// <summary>Holds references to templates, so that they are loaded together with its own and stay loaded. Nothing reads them.</summary>
public sealed class ForceAssetReference : Component
{
    [Bound] public List<SceneObject> Assets = [];
}
