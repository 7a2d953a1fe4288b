namespace Zorth.Engine;

/// <summary>
/// Writes one kind of file for as long as the program runs. A disk that refuses is told of once, and once more when it takes files again;
/// whoever has something to write keeps it until then.
/// </summary>
/// <param name="what">What is written, as the log names it.</param>
/// <param name="matters">The player would miss it.</param>
public sealed class WriteErrorReporter(string what, bool matters = false)
{
    private static volatile bool s_isTold, s_isNews;

    private bool m_isRefused;

    /// <summary>Once in each trouble: true if something can't be kept that the player would miss.</summary>
    public static bool TakeNews()
    {
        if (!s_isNews)
            return false;
        s_isNews = false;
        return true;
    }

    /// <summary>False if the disk refuses, as a full one does.</summary>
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
