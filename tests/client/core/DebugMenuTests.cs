/*
 * Drives the real debug panel through the static DebugMenu registry. Entries belong to a scene
 * object, and Show closes and reopens the console so that its buttons reflect the registry as it
 * is now. As the registry is static, it is emptied before and after each test.
 */
using Zorth.Client.DevTools;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class DebugMenuTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();
    private readonly SceneObject m_panel;

    public DebugMenuTests()
    {
        DebugMenu.RemoveAll();
        m_panel = Content.Load<SceneObject>("devtools/DebugFeatures")!.CopyDetached();
        Scenes.Add(m_panel);
        m_panel.Active = true;
        // Cleared once more after the panel is active, so that entries registered while it came up
        // cannot join the expected list.
        DebugMenu.RemoveAll();
    }

    public void Dispose()
    {
        m_panel.DestroyNow();
        DebugMenu.RemoveAll();
        m_loop.Dispose();
    }

    private List<DebugButton> Show()
    {
        DebugFeatures.ShowDebugConsole(false);
        DebugFeatures.ShowDebugConsole(true);
        return m_panel.Find("Console/List")!.GetAllInChildren<DebugButton>();
    }

    [Fact]
    public void ThePanelShowsWhatIsAliveByNameAndKeepsItsState()
    {
        var (owner, other) = (new SceneObject("owner"), new SceneObject("other"));
        var told = new List<bool>();
        DebugMenu.AddToggle(owner, "Connection stats", false, told.Add);
        DebugMenu.AddAction(owner, "Autotarget", () => { });
        DebugMenu.AddAction(other, "Battle TV", () => { });
        DebugMenu.SetToggled("Connection stats", true);
        // Buttons come sorted by name, not in the order of registration, and the indices used
        // below rely on that.
        var buttons = Show();
        Assert.Equal(["Autotarget", "Battle TV", "Connection stats"], buttons.Select(b => b.Name));
        Assert.Equal([true, true, false], buttons.Select(b => b.ActiveState));

        buttons[0].OnClick();
        buttons[2].OnClick();
        DebugMenu.Rename(owner, "Autotarget", "Zoom");
        other.DestroyNow();
        // Buttons fetched earlier belong to the earlier showing, so the list is fetched again. The
        // entry of the destroyed owner is gone without a call to Remove.
        buttons = Show();
        Assert.Equal([("Connection stats", true), ("Zoom", true)], buttons.Select(b => (b.Name, b.ActiveState)));
        // SetToggled, a click and two showings have led to a single call of the callback.
        Assert.Equal([true], told);

        DebugMenu.Remove(owner, "Zoom");
        Assert.True(DebugMenu.Has(owner) && !DebugMenu.Has(owner, "Zoom"));
        DebugMenu.Remove(owner);
        Assert.False(DebugMenu.Has(owner));
    }
}
