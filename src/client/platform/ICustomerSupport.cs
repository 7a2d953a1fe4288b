namespace Zorth.Client.Platform;

/// <summary>The makers' customer support: answers to common questions, and a way to contact the staff.</summary>
public interface ICustomerSupport
{
    void Install(string platformId, string domain, IReadOnlyDictionary<string, object> options);
    void LogIn(IReadOnlyDictionary<string, string> user);

    /// <param name="options">Among others, information about the player that the staff see with a question.</param>
    void ShowFAQs(IReadOnlyDictionary<string, object> options);
}
