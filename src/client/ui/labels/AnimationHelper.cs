using Zorth.Engine;

namespace Zorth.UI;

/// <summary>What animations that play once call at their end.</summary>
public sealed class AnimationHelper : Behaviour
{
    public void SelfDisable() => Object.Active = false;

    public void SelfDestruct() => Object.Destroy();
}
