namespace Zorth.Practice;

/// <summary>Hears what a match has to tell its players, in the order that clients need.</summary>
public interface IMatchListener
{
    /// <param name="only">The only one to hear it.</param>
    /// <param name="except">Knows it already.</param>
    void Tell(object message, Fighter? only = null, Fighter? except = null);
}
