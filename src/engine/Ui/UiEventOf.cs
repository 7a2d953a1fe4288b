namespace Zorth.Engine;

/// <summary>An event with a value, such as that of a slider.</summary>
public sealed class UiEvent<T> : UiEvent
{
    public void Add(Action<T> listener) => AddListener(listener);

    public void Remove(Action<T> listener) => RemoveListener(listener);

    public void Invoke(T value) => Raise(value);
}
