using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>The program's window, in the size that the command line asks for. It also saves a picture every few seconds, if the command line names a folder for them.</summary>
internal sealed class MainWindow : IDisposable
{
    private readonly GameWindow m_window;
    private readonly EndSignals m_signals;
    private readonly string? m_pictureFolder;
    private int m_pictureCount;

    public MainWindow(Options options)
    {
        m_pictureFolder = options.Pictures;
        m_window = new GameWindow("Gullwake", options.Size);
        m_signals = new EndSignals();
        using var icon = typeof(MainWindow).Assembly.GetManifestResourceStream("gullwake.ico")!;
        using var file = new MemoryStream();
        icon.CopyTo(file);
        IconFile.ShowOnWindow(file.ToArray());
        QualityOptions.SetResolution = (_, _) => m_window.DrawScale = QualityOptions.HalfResolution ? 0.5f : 1;
    }

    /// <summary>
    /// Draws frames until <paramref name="step"/>, called before each, returns false, the program has run for so many seconds, the window is closed, or a signal
    /// ends the program.
    /// </summary>
    public void Run(Func<bool> step, float? seconds) => m_window.Run(() =>
    {
        if (m_signals.HaveCome)
            GameLoop.Quit();
        var goesOn = step();
        if (m_pictureFolder != null && GameTime.RealTime >= m_pictureCount * 3 + 1)
            m_window.Screenshot(Path.Combine(m_pictureFolder, $"{m_pictureCount++:00}.png"));
        return goesOn && !(GameTime.RealTime > seconds);
    });

    /// <summary>Makes the folder and returns a function that saves a picture of the window there, under the name that it is given.</summary>
    public Action<string> MakePictureSaver(string folder)
    {
        Directory.CreateDirectory(folder);
        return name => m_window.Screenshot(Path.Combine(folder, name + ".png"));
    }

    /// <summary>Closes the window; signals are still caught until this is disposed of.</summary>
    public void Close() => m_window.Dispose();

    public void Dispose()
    {
        Close();
        m_signals.Dispose();
    }
}
