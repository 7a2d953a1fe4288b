using System.Diagnostics;

namespace Zorth.Engine;

/// <summary>Writes files so that a crash or a full disk leaves the old file and never half of the new one. Only the user can read them.</summary>
public static class AtomicFile
{
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(1);

    /// <summary>Writes a new file beside the old one, waits until it is on the disk, and renames it. With <paramref name="keepLast"/> the old file stays as ".last".</summary>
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
            WaitForReaders(() =>
            {
                if (keepLast && File.Exists(path))
                    File.Replace(newPath, path, path + ".last");
                else
                    File.Move(newPath, path, true);
            });
        }
        catch
        {
            // Don't leave half a file on a disk that may be full.
            File.Delete(newPath);
            throw;
        }
    }

    /// <summary>
    /// Renames or deletes a file. On Windows that fails while a virus scanner or a backup reads it, so it is tried again for up to a second. Other errors, such as
    /// a full disk, are thrown at once.
    /// </summary>
    public static void WaitForReaders(Action step)
    {
        for (var watch = Stopwatch.StartNew(); ;)
        {
            try
            {
                step();
                return;
            }
            catch (Exception e) when (IsBeingRead(e) && watch.Elapsed < s_patience)
            {
                Thread.Sleep(20);
            }
        }
    }

    /// <summary>Whether this is one of the errors with which Windows refuses to rename or delete an open file.</summary>
    private static bool IsBeingRead(Exception e) => (e.HResult & 0xFFFF0000) == 0x80070000 && (e.HResult & 0xFFFF) switch
    {
        // Access denied, which all systems say: elsewhere it has nothing to do with readers.
        5 => OperatingSystem.IsWindows(),
        // Open in another program; a part of it locked; not to be replaced, in three ways; mapped into another program's memory.
        32 or 33 or 1175 or 1176 or 1177 or 1224 => true,
        _ => false,
    };
}
