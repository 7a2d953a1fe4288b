namespace Zorth;

/// <summary>What all forms of <see cref="ZorthEvent"/> have in common.</summary>
public abstract class BaseZorthEvent;
