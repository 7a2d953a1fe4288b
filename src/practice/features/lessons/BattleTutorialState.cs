using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>How far a new captain has been taught; part of the account.</summary>
[Formerly("SchoolReport")]
public sealed class BattleTutorialState
{
    /// <summary>How often the first battle was left.</summary>
    public int Visits;

    public bool IsPaid;
}
