namespace Zorth.Practice;

/// <summary>Gets the messages that a match has for its players, in the order that clients need.</summary>
public interface IMatchListener
{
    /// <param name="only">The only captain to get it; null for all.</param>
    /// <param name="except">The captain who isn't to get it, since their client knows already.</param>
    void OnMessage(object message, Fighter? only = null, Fighter? except = null);
}
