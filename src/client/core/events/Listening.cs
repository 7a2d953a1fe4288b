using Zorth.Engine;

namespace Zorth;

/// <summary>
/// Adds a behaviour's listener to an event, and removes it by itself: one added in OnEnable when the behaviour is disabled, any other one
/// when it is destroyed. A dialog that others cover goes on listening.
/// </summary>
public static class Listening
{
    public static void Listen(this Behaviour me, ZorthEvent to, Action handler)
    {
        to.AddListener(handler);
        me.AtEnd(() => to.RemoveListener(handler), true);
    }

    public static void Listen<T>(this Behaviour me, ZorthEvent<T> to, Action<T> handler)
    {
        to.AddListener(handler);
        me.AtEnd(() => to.RemoveListener(handler), true);
    }

    public static void Listen<T1, T2>(this Behaviour me, ZorthEvent<T1, T2> to, Action<T1, T2> handler)
    {
        to.AddListener(handler);
        me.AtEnd(() => to.RemoveListener(handler), true);
    }

    public static void Listen<T1, T2, T3>(this Behaviour me, ZorthEvent<T1, T2, T3> to, Action<T1, T2, T3> handler)
    {
        to.AddListener(handler);
        me.AtEnd(() => to.RemoveListener(handler), true);
    }

    public static void Listen<T1, T2, T3, T4>(this Behaviour me, ZorthEvent<T1, T2, T3, T4> to, Action<T1, T2, T3, T4> handler)
    {
        to.AddListener(handler);
        me.AtEnd(() => to.RemoveListener(handler), true);
    }
}
