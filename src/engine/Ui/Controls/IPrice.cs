namespace Zorth.Engine;

/// <summary>A component that shows what a press on the control around it costs.</summary>
public interface IPrice
{
    /// <summary>It is an amount that the player pays: not nothing, and no reward.</summary>
    bool IsToPay { get; }

    /// <summary>It is paid in what is hard to come by, so that Enter alone doesn't pay it.</summary>
    bool IsDear { get; }
}
