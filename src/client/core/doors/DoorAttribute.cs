namespace Zorth;

/// <summary>Marks the static method that leads into a feature, with the name by which others and templates open it. It may take one value.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class DoorAttribute(string name) : Attribute
{
    public string Name => name;
}
