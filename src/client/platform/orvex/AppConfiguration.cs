namespace Orvex;

/// <summary>The app's remote configuration. A desktop has no such service: the configuration is a fixed text.</summary>
public sealed class AppConfiguration(Session session) : OrvexService
{
    public enum ErrorCode
    {
        ErrorSignatureMismatch,
        ErrorOther,
        ErrorInvalidParameters,
        ErrorNetwork,
    }

    public delegate void SuccessCallback(string json);
    public delegate void ErrorCallback(ErrorCode code, string message);

    /// <summary>The configuration that every fetch returns, as JSON.</summary>
    public static string Response { get; set; } = """{"EnablePSA":false,"UseHelpshift":false,"DaysOfWeek":"1,4"}""";

    public void Fetch(SuccessCallback success, ErrorCallback error)
    {
        ThrowIfDisposed();
        Later(() =>
        {
            if (session.IsDisposed)
                error(ErrorCode.ErrorOther, "the session has ended");
            else
                success(Response);
        });
    }
}
