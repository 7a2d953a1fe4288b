using Zorth.Engine;

namespace Zorth;

/// <summary>Keeps templates loaded as long as its object lives.</summary>
public sealed class ForceAssetReference : Component
{
    [Bound] public SceneObject[]? Assets;
}
