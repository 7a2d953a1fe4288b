namespace Zorth.Engine;

/// <summary>Implemented by components that show what a press on the control around them costs.</summary>
public interface IPrice
{
    /// <summary>Whether it is an amount that the player pays, and not free or a reward.</summary>
    bool IsToPay { get; }

    /// <summary>Whether it is paid in a valuable currency. The Enter key alone doesn't press such buttons.</summary>
    bool IsValuable { get; }
}
