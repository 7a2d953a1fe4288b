namespace Zorth.Practice;

/// <summary>What a simulated captain is doing.</summary>
public enum CaptainActivity
{
    Away,
    Harbour,
    Battle,
}
