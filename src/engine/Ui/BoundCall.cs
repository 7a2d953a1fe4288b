using System.Reflection;

namespace Zorth.Engine;

/// <summary>A method named by a template: called with the template's value, the event's, or none.</summary>
internal sealed record BoundCall(Component Target, MethodInfo Method, bool HasValue, object? Value)
{
    public void Invoke(object? raised)
    {
        if (Target.Missing)
            return;
        var parameters = Method.GetParameters().Length;
        try
        {
            Method.Invoke(Target, parameters == 0 ? null : [HasValue ? Value : raised]);
        }
        catch (TargetInvocationException e) when (e.InnerException != null)
        {
            Log.Exception(e.InnerException, Target);
        }
    }
}
