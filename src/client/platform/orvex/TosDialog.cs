/*
 * Asks the player to accept the terms and keeps the accepted version in the preferences.
 * Initialize has to report success before Show opens the question through the door "terms"; both
 * hand the resulting state to a callback. Acceptance holds only while the stored text equals
 * Version.
 */
using Zorth;
using Zorth.Engine;

namespace Orvex;

/// <summary>Shows the terms of service, which the player has to accept once, and again when they change.</summary>
public sealed class TosDialog(Session session, string locale) : OrvexService
{
    private const string Key = "orvex.terms";

    public enum TosState
    {
        TosStateUnknown,
        TosStateNotAccepted,
        TosStateAccepted,
    }

    public enum ErrorCode
    {
        NetworkError,
        OtherError,
    }

    public delegate void InitSuccessCallback(TosState state);
    public delegate void DialogDismissedCallback(TosState state);
    public delegate void ErrorCallback(ErrorCode code, string message);

    private bool m_ready;

    /// <summary>The current version of the terms.</summary>
    public static string Version { get; set; } = "1";

    /// <summary>
    /// Compared afresh at each use: with "1" stored and Version "2", the terms count as not
    /// accepted.
    /// </summary>
    private static TosState Stored => Preferences.GetString(Key) == Version ? TosState.TosStateAccepted : TosState.TosStateNotAccepted;

    public void Initialize(InitSuccessCallback success, ErrorCallback error)
    {
        ThrowIfDisposed();
        Later(() =>
        {
            // Checked in the posted callback because the session may end after Initialize returns.
            // If this dialog itself is disposed by then, Later drops the callback and neither
            // success nor error is called.
            if (session.IsDisposed)
            {
                error(ErrorCode.OtherError, "the session has ended");
                return;
            }
            m_ready = true;
            success(Stored);
        });
    }

    public void Show(DialogDismissedCallback dismissed)
    {
        ThrowIfDisposed();
        // Only a successful Initialize sets this. Before that, Show returns without calling
        // dismissed.
        if (!m_ready)
        {
            Log.Warning("Attempt to show without prior init");
            return;
        }
        Doors.Open("terms", new TermsQuestion(locale, accepted =>
        {
            // A refusal writes nothing, so dismissed then reports what was stored before: still
            // accepted if this version had been accepted earlier.
            if (accepted)
            {
                Preferences.Set(Key, Version);
                Preferences.Save();
            }
            dismissed(Stored);
        }));
    }
}
