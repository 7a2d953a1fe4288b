using Zorth.Engine;

namespace Zorth;

/// <summary>Deactivates its object as soon as that is created.</summary>
public sealed class DisableOnAwake : Behaviour
{
    protected override void OnCreate() => Object.Active = false;
}
