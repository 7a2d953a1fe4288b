namespace Zorth.Client.Platform;

/// <summary>The makers' customer support: answers to common questions, and a way to write to somebody.</summary>
public interface ICustomerSupport
{
    void Install(string platformId, string domain, IReadOnlyDictionary<string, object> options);
    void LogIn(IReadOnlyDictionary<string, string> user);

    /// <param name="options">What whoever answers gets to see with the question, among others.</param>
    void ShowFAQs(IReadOnlyDictionary<string, object> options);
}
