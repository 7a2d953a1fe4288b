namespace Zorth.Engine;

/// <summary>Writes files that are whole at any moment: a crash or a full disk leaves the old one. Only the user can read them.</summary>
public static class AtomicFile
{
    /// <summary>Writes a new file beside the old one, waits until the disk has it, and renames it. The old one may stay as ".last".</summary>
    public static void Write(string path, ReadOnlySpan<byte> content, bool keepLast = false) => Write(path, path + ".new", content, true, keepLast);

    /// <summary>
    /// The same for a copy that can be made anew, and is checked by whoever reads it: quicker, since it doesn't wait for the disk, and several
    /// threads or programs may write the same file at once.
    /// </summary>
    public static void WriteCache(string path, ReadOnlySpan<byte> content) => Write(path, $"{path}.{Guid.NewGuid():N}", content, false, false);

    private static void Write(string path, string fresh, ReadOnlySpan<byte> content, bool waits, bool keepLast)
    {
        // Made anew, so that nobody else can read it even for a moment.
        File.Delete(fresh);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(fresh, options))
            {
                file.Write(content);
                file.Flush(waits);
            }
            // At no moment is there no file under the name.
            if (keepLast && File.Exists(path))
                File.Replace(fresh, path, path + ".last");
            else
                File.Move(fresh, path, true);
        }
        catch
        {
            // Half a file would take the last room on a full disk.
            File.Delete(fresh);
            throw;
        }
    }
}
