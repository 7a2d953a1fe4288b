namespace Zorth.Client.Net;

/// <summary>A decoded message on its way to the listeners.</summary>
public readonly record struct DispatchJob(Frame? Frame, object Message, Type Type);
