namespace Zorth.Engine;

/// <summary>A field that templates set (named without "m_") and that goes along into copies.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class BoundAttribute : Attribute;
