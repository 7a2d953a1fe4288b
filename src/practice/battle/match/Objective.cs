namespace Zorth.Practice;

/// <summary>Something beside sinking that a mode is about.</summary>
public abstract class Objective(Match match)
{
    protected Match Match { get; } = match;

    /// <summary>The side that it has made the winner; 0 while it hasn't.</summary>
    public virtual uint Winner => 0;

    /// <summary>The battle's time may not end yet.</summary>
    public virtual bool IsContested => false;

    /// <summary>Its points, not the sunk ships, say who is ahead.</summary>
    public virtual bool Decides => false;

    public virtual float Points(uint team) => 0;

    /// <summary>The points as every screen and list shows them.</summary>
    public virtual uint Score(uint team) => (uint)Points(team);

    public virtual void Start() { }

    /// <summary>How it stands, for who comes later to watch.</summary>
    public virtual IEnumerable<object> Describe() => [];

    public virtual void Step() { }

    /// <summary>A ship is about to sink; it is still there.</summary>
    public virtual void Sunk(Fighter fighter) { }
}
