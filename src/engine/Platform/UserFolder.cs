namespace Zorth.Engine;

/// <summary>The folder for the player's settings, captains, cache and logs, which other users of the machine can't read.</summary>
public static class UserFolder
{
    private static readonly List<FileStream> s_claims = [];

    /// <summary>The environment variable that names another folder than the system's usual one, for tests, benchmarks and developers.</summary>
    public const string Variable = "GULLWAKE_FOLDER";

    /// <summary>The folder's path.</summary>
    public static string Path { get; private set; } = Environment.GetEnvironmentVariable(Variable) is { Length: > 0 } named
        ? System.IO.Path.TrimEndingDirectorySeparator(System.IO.Path.GetFullPath(named))
        : System.IO.Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify), "gullwake");

    /// <summary>
    /// Reserves some of the folder's files for this process, since two processes would overwrite each other's changes. If another one uses any of
    /// them, changes to a numbered folder beside it and returns false.
    /// </summary>
    /// <param name="uses">A name for each group of files to reserve.</param>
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
            // The folder can't be written to, so two processes can't disturb each other there.
            Log.Warning($"The folder can't be kept for this game: {e.Message}");
        }
        s_claims.AddRange(claims);
        return true;
    }

    /// <summary>Gives all claims back. A game keeps them until it ends, but on Windows a folder with a claimed file can't be deleted.</summary>
    internal static void ReleaseClaims()
    {
        s_claims.ForEach(claim => claim.Dispose());
        s_claims.Clear();
    }

    private static FileStream Hold(string path)
    {
        try
        {
            return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (UnauthorizedAccessException) when (File.Exists(path))
        {
            // The file belongs to another user, whose game has made it. Opening it for reading also locks it.
            return new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.None);
        }
    }

    /// <summary>Whether an exception means that another process uses the file; each system has its own number for that.</summary>
    private static bool IsInUse(IOException e) => OperatingSystem.IsWindows() ? (e.HResult & 0xFFFF) is 32 or 33 : e.HResult == (OperatingSystem.IsMacOS() ? 35 : 11);

    /// <summary>Changes to another folder and creates it if possible.</summary>
    internal static void Use(string folder)
    {
        Path = folder;
        try
        {
            Prepare();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Reading may still work, and saving tries again later.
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
            // The folder belongs to another user, who may have allowed others to write there.
            Log.Warning($"Others may read the folder: {e.Message}");
        }
    }

    /// <summary>Tests whether files can be written to the folder. Returns false only if the player hasn't been told of it yet: the caller must then do so.</summary>
    public static bool CanStore()
    {
        var probe = System.IO.Path.Combine(Path, "probe");
        var isTaken = new WriteErrorReporter("The user's folder", true).Try(() =>
        {
            AtomicFile.Write(probe, "probe"u8);
            AtomicFile.WaitForReaders(() => File.Delete(probe));
        });
        return isTaken || !WriteErrorReporter.TakeNewFailure();
    }
}
