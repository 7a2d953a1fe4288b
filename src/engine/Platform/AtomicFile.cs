namespace Zorth.Engine;

/// <summary>Writes files so that a crash or a full disk leaves the old file and never half of the new one. Only the user can read them.</summary>
public static class AtomicFile
{
    /// <summary>Writes a new file beside the old one, waitsForDisk until it is on the disk, and renames it. With <paramref name="keepLast"/> the old file stays as ".last".</summary>
    public static void Write(string path, ReadOnlySpan<byte> content, bool keepLast = false) => Write(path, path + ".new", content, true, keepLast);

    /// <summary>
    /// Writes a file of a cache. This is quicker, since it doesn't wait for the disk, so readers must check the file. Several threads or programs may
    /// write the same one at once.
    /// </summary>
    public static void WriteCache(string path, ReadOnlySpan<byte> content) => Write(path, $"{path}.{Guid.NewGuid():N}", content, false, false);

    private static void Write(string path, string newPath, ReadOnlySpan<byte> content, bool waitsForDisk, bool keepLast)
    {
        // Always a new file: an old one could have permissions that let others read it.
        File.Delete(newPath);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(newPath, options))
            {
                file.Write(content);
                file.Flush(waitsForDisk);
            }
            // Both calls replace the old file in one step, so there is always one with this name.
            if (keepLast && File.Exists(path))
                File.Replace(newPath, path, path + ".last");
            else
                File.Move(newPath, path, true);
        }
        catch
        {
            // Don't leave half a file on a disk that may be full.
            File.Delete(newPath);
            throw;
        }
    }
}
