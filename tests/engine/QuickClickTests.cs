namespace Zorth.Engine.Tests;

public sealed class QuickClickTests
{
    private readonly QuickClicks m_clicks = new();

    private int TakeMissed(bool isDown = false, bool isOver = true) => m_clicks.TakeMissed(MouseButton.Left, isDown, isOver);

    [Fact]
    public void OnlyWhatTheWindowLibraryMissesCountsAsAQuickClick()
    {
        // Down and up again before the frame: the library has seen nothing.
        m_clicks.Count(MouseButton.Left, 1, true);
        m_clicks.Count(MouseButton.Left, 0, false);
        Assert.Equal((1, 0), (TakeMissed(), TakeMissed()));

        // The library reports the press one frame late, and then the release.
        m_clicks.Count(MouseButton.Left, 1, true);
        Assert.Equal((0, 0), (TakeMissed(), TakeMissed(isDown: true)));
        m_clicks.Count(MouseButton.Left, 0, false);
        m_clicks.OnPressReported(MouseButton.Left);
        Assert.Equal(0, TakeMissed());

        // Beside the window.
        m_clicks.Count(MouseButton.Left, 1, false);
        Assert.Equal((0, 0), (TakeMissed(isOver: false), TakeMissed()));
    }
}
