using Zorth.Engine;

namespace Zorth;

/// <summary>Switches its object off as soon as it wakes.</summary>
public sealed class DisableOnAwake : Behaviour
{
    protected override void OnCreate() => Object.Active = false;
}
