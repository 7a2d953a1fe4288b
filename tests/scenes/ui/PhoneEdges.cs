using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Screens on a phone, whose edges are covered in part by a camera hole and a bar.</summary>
public sealed class PhoneEdges : GameScene
{
    private SceneObject m_shown = null!;

    protected override void Play()
    {
        m_shown = Add("safeArea");
        ThenSee("a whole screen: only their own margins count", () => IsAt("Page", 40, 40, 40, 40) && IsAt("Bar", bottom: 60) && IsAt("Next", right: 60));
        Then("a hole on the left, a bar below", () => Cover((120, 50, 0, 0)));
        ThenSee("they make way, with another margin there", () => IsAt("Page", 120 + 10, 40, 40, 50 + 10) && IsAt("Bar", bottom: 50) && IsAt("Next", right: 60));
        Then("turned round", () => Cover((0, 50, 120, 0)));
        ThenSee("the other side makes way; a button may stay and only change its margin", () => IsAt("Page", 40, 120 + 10, 40, 50 + 10) && IsAt("Next", right: 90));
        Then("as a picture, which has no holes", () => m_shown.Find("Page")!.Require<SafeAreaInset>().IgnoreDevice());
        ThenSee("only the margins are left", () => IsAt("Page", 40, 10, 40, 10));
    }

    internal override void Close()
    {
        Device.CoveredEdges = default;
        base.Close();
    }

    /// <summary>Covers edges of the screen, by units of the canvas.</summary>
    private void Cover((float Left, float Bottom, float Right, float Top) edges)
    {
        var scale = Canvas.Require<Canvas>().PixelsPerUnit;
        Device.CoveredEdges = (edges.Left * scale, edges.Bottom * scale, edges.Right * scale, edges.Top * scale);
        foreach (var inset in m_shown.GetAllInChildren<SafeAreaInset>())
            inset.SetDirty();
    }

    /// <summary>Whether something keeps these distances from the edges of the screen; those that aren't given don't matter.</summary>
    private bool IsAt(string name, float? left = null, float? right = null, float? top = null, float? bottom = null)
    {
        var (rect, scale) = (m_shown.Find(name)!.Rect, Canvas.Require<Canvas>().PixelsPerUnit);
        var (low, high) = (rect.ToWorld(new(rect.Rect.Min, 0)), rect.ToWorld(new(rect.Rect.Max, 0)));
        bool Is(float? wanted, float found) => wanted is not { } distance || Math.Abs(distance - found / scale) < 0.1f;
        return Is(left, low.X) && Is(right, Device.ScreenWidth - high.X) && Is(top, Device.ScreenHeight - high.Y) && Is(bottom, low.Y);
    }
}
