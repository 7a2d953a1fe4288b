namespace Zorth.Engine;

/// <summary>The user's folder for settings, captains, cache and logs, which other users can't read.</summary>
public static class UserFolder
{
    private static readonly List<FileStream> s_claims = [];

    /// <summary>Where it lies; the system says so, until another one is used.</summary>
    public static string Path { get; private set; } = System.IO.Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify), "gullwake");

    /// <summary>
    /// Keeps some of the folder's files for this process. While another one uses any of them, the folder beside it is taken and the answer is
    /// false: two at once would overwrite each other's files.
    /// </summary>
    /// <param name="uses">A name for each kind of files.</param>
    public static bool Claim(params string[] uses)
    {
        var first = Path;
        for (var n = 2; n < 20 && !TryClaim(uses); n++)
            Path = $"{first}-{n}";
        return Path == first;
    }

    private static bool TryClaim(string[] uses)
    {
        var claims = new List<FileStream>();
        try
        {
            Prepare();
            foreach (var use in uses)
                claims.Add(Hold(System.IO.Path.Combine(Path, use)));
        }
        catch (IOException e) when (IsInUse(e))
        {
            claims.ForEach(claim => claim.Dispose());
            return false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Nobody can store anything there, so nobody is disturbed.
            Log.Warning($"The folder can't be kept for this game: {e.Message}");
        }
        s_claims.AddRange(claims);
        return true;
    }

    private static FileStream Hold(string path)
    {
        try
        {
            return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (UnauthorizedAccessException) when (File.Exists(path))
        {
            // Another user's game made it. To read it is enough to hold it.
            return new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.None);
        }
    }

    /// <summary>Another process holds the file. Each system has a number of its own for that.</summary>
    private static bool IsInUse(IOException e) => OperatingSystem.IsWindows() ? (e.HResult & 0xFFFF) is 32 or 33 : e.HResult == (OperatingSystem.IsMacOS() ? 35 : 11);

    /// <summary>Takes another folder from now on, and makes it if it can.</summary>
    internal static void Use(string folder)
    {
        Path = folder;
        try
        {
            Prepare();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // It may be read even so, and saving goes on trying.
            Log.Warning($"The folder for the settings can't be prepared: {e.Message}");
        }
    }

    private static void Prepare()
    {
        Directory.CreateDirectory(Path);
        try
        {
            if (!OperatingSystem.IsWindows())
                File.SetUnixFileMode(Path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }
        catch (UnauthorizedAccessException e)
        {
            // It belongs to somebody else, who may let others write there.
            Log.Warning($"Others may read the folder: {e.Message}");
        }
    }

    /// <summary>Whether something can be stored in the folder. If not, that counts as told.</summary>
    public static bool CanStore()
    {
        var probe = System.IO.Path.Combine(Path, "probe");
        var isTaken = new WriteErrorReporter("The user's folder", true).Try(() =>
        {
            AtomicFile.Write(probe, "probe"u8);
            File.Delete(probe);
        });
        return isTaken || !WriteErrorReporter.TakeNews();
    }
}
