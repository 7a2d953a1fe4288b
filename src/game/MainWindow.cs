using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>The program's window, in the size and with the pictures that the command line asks for.</summary>
internal sealed class MainWindow : IDisposable
{
    private readonly GameWindow m_window;
    private readonly string? m_pictureFolder;
    private int m_pictures;

    public MainWindow(Options options)
    {
        m_pictureFolder = options.Pictures;
        m_window = new GameWindow("Gullwake", options.Size.Width, options.Size.Height);
        QualityOptions.SetResolution = (_, _) => m_window.DrawScale = QualityOptions.HalfResolution ? 0.5f : 1;
    }

    /// <summary>Draws frame after frame until the step says no, the time since the program's start is over or the window is closed.</summary>
    public void Run(Func<bool> step, float? seconds) => m_window.Run(() =>
    {
        var goesOn = step();
        if (m_pictureFolder != null && GameTime.RealTime >= m_pictures * 3 + 1)
            m_window.Screenshot(Path.Combine(m_pictureFolder, $"{m_pictures++:00}.png"));
        return goesOn && !(GameTime.RealTime > seconds);
    });

    /// <summary>Makes the folder; what is returned saves a picture there under the name that it is given.</summary>
    public Action<string> SaveTo(string folder)
    {
        Directory.CreateDirectory(folder);
        return name => m_window.Screenshot(Path.Combine(folder, name + ".png"));
    }

    public void Dispose() => m_window.Dispose();
}
