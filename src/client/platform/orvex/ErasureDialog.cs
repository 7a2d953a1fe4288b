namespace Orvex;

/// <summary>The notice of a scheduled erasure. Nothing of a desktop player's is kept elsewhere, so none is ever scheduled.</summary>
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
