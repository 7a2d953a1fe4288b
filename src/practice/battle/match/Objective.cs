namespace Zorth.Practice;

/// <summary>What a mode is about beside sinking ships: a base for its rings, flags or safe circle.</summary>
public abstract class Objective(Match match)
{
    protected Match Match { get; } = match;

    /// <summary>The side that has won by it; 0 while none has.</summary>
    public virtual uint Winner => 0;

    /// <summary>True while it may still turn the battle, whose time doesn't end then.</summary>
    public virtual bool IsContested => false;

    /// <summary>True if its points, not the sunk ships, say who is ahead.</summary>
    public virtual bool DecidesWinner => false;

    public virtual float Points(uint team) => 0;

    /// <summary>A side's points as every screen and list shows them.</summary>
    public virtual uint Score(uint team) => (uint)Points(team);

    public virtual void Start() { }

    /// <summary>Makes messages that say how it stands, for spectators who come later.</summary>
    public virtual IEnumerable<object> MakeStateMessages() => [];

    public virtual void Step() { }

    /// <summary>Called when a ship is about to sink; it is still there.</summary>
    public virtual void OnSinking(Fighter fighter) { }
}
