namespace Zorth.Engine;

/// <summary>
/// Runs the writing of one kind of file and logs failures, as on a full disk: only the first one, and when it works again. Callers keep what they couldn't
/// write and try again.
/// </summary>
/// <param name="what">The name of the files in the log.</param>
/// <param name="matters">Whether the player must be told of a failure; see <see cref="TakeNewFailure"/>.</param>
public sealed class WriteErrorReporter(string what, bool matters = false)
{
    private static volatile bool s_isTold, s_isNews;

    private bool m_isRefused;

    /// <summary>Whether there is a new failure that the player must be told of. Returns true only once for each.</summary>
    public static bool TakeNewFailure()
    {
        if (!s_isNews)
            return false;
        s_isNews = false;
        return true;
    }

    /// <summary>Runs an action that writes a file; returns false if that fails.</summary>
    public bool Try(Action write)
    {
        try
        {
            write();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (m_isRefused)
                return false;
            m_isRefused = true;
            Log.Warning($"{what} can't be written for now: {e.Message}");
            if (matters && !s_isTold)
                s_isTold = s_isNews = true;
            return false;
        }
        if (m_isRefused)
            Log.Info($"{what} can be written again");
        m_isRefused = false;
        if (matters)
            s_isTold = s_isNews = false;
        return true;
    }
}
