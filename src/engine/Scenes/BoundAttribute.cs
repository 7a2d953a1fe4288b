namespace Zorth.Engine;

/// <summary>Marks a field that templates can set, by its name without "m_", and that is copied with its object.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BoundAttribute : Attribute;
