namespace Orvex;

/// <summary>Would tell the player that the account is going to be erased. On a desktop that is never scheduled, since no data is stored elsewhere.</summary>
public sealed class ErasureDialog(Session session, string locale) : OrvexService
{
    public enum ErrorCode
    {
        NetworkError,
        NotScheduledError,
        AlreadyErasedError,
        OtherError,
    }

    public delegate void InitSuccessCallback();
    public delegate void DialogDismissedCallback();
    public delegate void ErrorCallback(ErrorCode code, string message);

    public string Locale { get; } = locale;

    public void Initialize(InitSuccessCallback success, ErrorCallback error)
    {
        ThrowIfDisposed();
        Later(() => error(session.IsDisposed ? ErrorCode.OtherError : ErrorCode.NotScheduledError, "No erasure is scheduled"));
    }

    public void Show(DialogDismissedCallback dismissed)
    {
        ThrowIfDisposed();
        Later(() => dismissed());
    }
}
