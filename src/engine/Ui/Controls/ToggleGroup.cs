namespace Zorth.Engine;

/// <summary>A group of toggles of which only one can be on.</summary>
public sealed class ToggleGroup : Behaviour
{
    [Bound] private bool m_mayBeEmpty;
    private readonly List<Toggle> m_toggles = [];

    /// <summary>Whether pressing the toggle that is on switches it off.</summary>
    public bool MayBeEmpty
    {
        get => m_mayBeEmpty;
        set => m_mayBeEmpty = value;
    }

    internal bool IsSwitching { get; private set; }

    /// <summary>The toggle that is on, if one is.</summary>
    public Toggle? Chosen => m_toggles.Find(t => t.Value);

    internal void Add(Toggle toggle)
    {
        if (m_toggles.Contains(toggle))
            return;
        m_toggles.Add(toggle);
        if (toggle.Value)
            SwitchOff(toggle, false);
    }

    internal void Remove(Toggle toggle) => m_toggles.Remove(toggle);

    /// <summary>Switches off all toggles except one.</summary>
    internal void SwitchOff(Toggle? but, bool tell)
    {
        var before = IsSwitching;
        IsSwitching = true;
        try
        {
            foreach (var toggle in m_toggles.ToArray())
            {
                if (toggle != but)
                    toggle.Set(false, tell);
            }
        }
        finally
        {
            IsSwitching = before;
        }
    }

    public void AllOff(bool tell = false) => SwitchOff(null, tell);
}
