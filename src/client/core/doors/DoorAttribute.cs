namespace Zorth;

/// <summary>Marks a static method that leads into a feature, for example by opening a dialog. Others call it by this name through <see cref="Doors"/>. It may take one value.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class DoorAttribute(string name) : Attribute
{
    public string Name => name;
}
