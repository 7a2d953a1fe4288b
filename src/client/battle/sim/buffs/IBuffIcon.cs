namespace Zorth.Client.Battle.Sim;

/// <summary>The sign of a buff on the screen, with the time it has left.</summary>
public interface IBuffIcon
{
    uint StartFrame { set; }

    /// <summary>Null for a buff without an end.</summary>
    uint? EndFrame { set; }

    void Remove();
}
