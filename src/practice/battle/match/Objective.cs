namespace Zorth.Practice;

/// <summary>Base class of what a mode adds to sinking ships: capture rings, flags or the safe circle.</summary>
public abstract class Objective(Match match)
{
    protected Match Match { get; } = match;

    /// <summary>The side that has won the battle by this objective; 0 while none has.</summary>
    public virtual uint Winner => 0;

    /// <summary>True while it may still change who wins: the battle then goes into overtime when its time is up.</summary>
    public virtual bool IsContested => false;

    /// <summary>True if its points decide which side is ahead, not the ships sunk.</summary>
    public virtual bool DecidesWinner => false;

    /// <summary>Returns a side's exact points.</summary>
    public virtual float Points(uint team) => 0;

    /// <summary>Returns a side's points as screens show them.</summary>
    public virtual uint Score(uint team) => (uint)Points(team);

    /// <summary>Called once, when the countdown begins.</summary>
    public virtual void Start() { }

    /// <summary>Makes the messages that describe its present state, for spectators who join during the battle.</summary>
    public virtual IEnumerable<object> MakeStateMessages() => [];

    /// <summary>Simulates one frame of the battle.</summary>
    public virtual void Step() { }

    /// <summary>Called when a ship sinks, before it is removed.</summary>
    public virtual void OnSinking(Fighter fighter) { }
}
