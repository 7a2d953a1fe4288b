namespace Zorth.Client.Battle.Sim;

/// <summary>The icon of a buff on the screen, with the time that is left.</summary>
public interface IBuffIcon
{
    uint StartFrame { set; }

    /// <summary>Null for a buff without an end.</summary>
    uint? EndFrame { set; }

    void Remove();
}
