using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Hides or destroys its object. Animations that play once call it at their end.</summary>
public sealed class AnimationHelper : Behaviour
{
    public void SelfDisable() => Object.Active = false;

    public void SelfDestruct() => Object.Destroy();
}
