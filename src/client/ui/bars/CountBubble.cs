using System.Globalization;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A badge with a number, hidden at zero.</summary>
public class CountBubble : Behaviour
{
    public delegate void CountChangedAction(int oldCount, int newCount);

    /// <summary>Larger numbers have no room in the disc and are shown as this one.</summary>
    private const int MaxShown = 999;

    [Bound] private Label m_count = null!;
    [Bound] private bool m_resetValueOnAwake = true;
    private int m_value;
    private bool m_isSet;

    public event CountChangedAction? OnCountChanged;

    public int Count
    {
        get => m_value;
        set
        {
            var old = m_value;
            m_value = value;
            m_isSet = true;
            m_count.Text = Math.Min(value, MaxShown).ToString(CultureInfo.InvariantCulture);
            Object.Active = value > 0;
            OnCountChanged?.Invoke(old, value);
        }
    }

    protected override void OnCreate()
    {
        // A count that was set before the bubble woke is what woke it.
        if (m_resetValueOnAwake && !m_isSet)
            Count = 0;
        RegisterListeners();
    }

    protected override void OnDestroy() => UnregisterListeners();

    protected internal virtual void RegisterListeners() { }

    protected internal virtual void UnregisterListeners() { }
}
