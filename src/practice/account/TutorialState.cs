namespace Zorth.Practice;

/// <summary>The harbour's lessons that the captain has had, and the one of the moment; part of the account.</summary>
[Formerly("Lectures")]
public sealed class TutorialState
{
    public List<uint> Past = [];
    public uint Current;

    /// <summary>Whoever has found out alone needs no lesson.</summary>
    public bool HasScrapped;
}
