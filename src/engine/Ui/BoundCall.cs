using System.Reflection;

namespace Zorth.Engine;

/// <summary>A method that a template names as a listener. It is called with the value given in the template, with that of the event, or without any.</summary>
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
