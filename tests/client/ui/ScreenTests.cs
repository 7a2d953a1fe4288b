/*
 * Checks what depends on the screen or ends up on it: the scale of the interface, the notice for
 * payments, filled texts, country codes and the table layout. The scale tests go through the
 * static UIScale, QualityOptions and preferences, which are reset around each test so that none
 * sees another's values. The layout test needs a step of the loop before positions can be read.
 */
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class ScreenTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();

    public ScreenTests()
    {
        Preferences.Open(null);
        UIScale.Reset();
    }

    public void Dispose()
    {
        UIScale.Reset();
        QualityOptions.Reset();
        m_loop.Dispose();
    }

    /// <summary>Only what is held in the hand can be small; 7 inches across still is.</summary>
    [Theory]
    [InlineData(1600, 900, 0f, false, 1f)]
    [InlineData(1920, 1080, 440f, true, 1.2f)]
    [InlineData(2048, 1536, 264f, false, 1f)]
    [InlineData(2800, 2100, 500f, true, 1.2f)]
    [InlineData(2801, 2101, 500f, false, 1f)]
    public void SmallScreensGetALargerInterface(int width, int height, float density, bool small, float scale)
    {
        // The diagonal in pixels divided by the density gives inches: 2800 by 2100 is 3500, and at
        // 500 per inch just 7, still small. One pixel more each way is too large. 2048 by 1536 at
        // 264 is about 9.7.
        QualityOptions.NativeResolution = (width, height);
        // A density of 0 in the rows becomes null, which counts as not held in the hand, so the
        // first row isn't small despite its few pixels.
        UIScale.HandheldDensity = density > 0 ? density : null;
        Assert.Equal((small, scale), (UIScale.IsSmallScreen, UIScale.Scale));
    }

    [Fact]
    public void ACanvasFollowsTheScreensHeightAndThePlayersChoice()
    {
        SceneObject Make(string key)
        {
            var o = new SceneObject("Canvas", true);
            o.AddComponent<Canvas>();
            var template = o.AddComponent<ZorthCanvasScaler>();
            // The key is a private field, so it is set by reflection, before the object enters the
            // scene. Renaming the field breaks this at run time, not when compiling.
            typeof(ZorthCanvasScaler).GetField("m_scaleKey", System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Instance)!.SetValue(template, key);
            Scenes.Add(o);
            return o;
        }

        // Stored before the canvases are made, so that the second one finds its factor.
        ZorthPrefs.SetFloat("scale", 1.5f);
        var (usual, chosen) = (Make("").Require<Canvas>(), Make("scale").Require<Canvas>());
        // The canvas is 1536 units high, so a window of 900 pixels gives about 0.586 per unit, and
        // the player's 1.5 makes that about 0.879. An empty key leaves the height alone to decide.
        Assert.Equal((900 / 1536f, 900 / 1536f * 1.5f), (usual.PixelsPerUnit, chosen.PixelsPerUnit));
    }

    [Fact]
    public void TheNoticeForPaymentsStandsBesideWhatMoneyBuys()
    {
        var root = new SceneObject("Root", true);
        // Starts hidden, so the first true shows that the call switched it on. The same notice
        // serves all five calls, which take it off and on again.
        var notice = new SceneObject("Notice", true) { Active = false };
        notice.AddComponent<PSANoticeButton>();
        notice.SetParent(root);
        bool Shown(ResourceType.Type type, bool isIAP)
        {
            UIUtils.TogglePSANotice(root, type, isIAP);
            return notice.Active;
        }

        // The same kind, SC_ITEM, gets the notice when it is bought with money and none otherwise.
        Assert.Equal([true, true, false, false, true],
        [
            Shown(ResourceType.Type.HC, false), Shown(ResourceType.Type.SHIP_SC_REAPER, false), Shown(ResourceType.Type.SC_SHIP_COIN, false),
            Shown(ResourceType.Type.SC_ITEM, false), Shown(ResourceType.Type.SC_ITEM, true),
        ]);
    }

    /// <summary>A text that can't be filled is shown as it stands.</summary>
    [Theory]
    [InlineData("{0} of {1}", "3 of 10")]
    [InlineData("{0:0.0} knots", "3.0 knots")]
    [InlineData("half {0", "half {0")]
    [InlineData("too {5} many", "too {5} many")]
    public void TextsTakeTheirValuesOrStayAsTheyAre(string text, string expected)
    {
        // Fixes the decimal point, so that "3.0" doesn't depend on the machine's language.
        StringUtils.UseNumbersOf("en");
        // string.Format would throw for an open brace and for {5} with two values; Fill returns
        // the text unchanged.
        Assert.Equal(expected, TextLocalizer.Fill(text, [3, 10]));
    }

    /// <summary>
    /// The first letter is in the low byte: 0x46 is F and 0x49 is I. Zero holds no letters and
    /// gives "unknown".
    /// </summary>
    [Fact]
    public void CountriesAreTwoLettersInANumber() => Assert.Equal(("FI", "unknown"), (Flags.ToCountryCode(0x4946), Flags.ToCountryCode(0)));

    /// <summary>
    /// The expected text lists column,row for each child in order. Seven children in three columns
    /// need three rows, so filling downwards gives columns of 3, 3 and 1.
    /// </summary>
    [Theory]
    [InlineData(TableLayoutGroup.LayoutConstraint.FixedColumnCount, 3, TableLayoutGroup.Axis.Horizontal, 7, "0,0 1,0 2,0 0,1 1,1 2,1 0,2")]
    [InlineData(TableLayoutGroup.LayoutConstraint.FixedColumnCount, 3, TableLayoutGroup.Axis.Vertical, 7, "0,0 0,1 0,2 1,0 1,1 1,2 2,0")]
    [InlineData(TableLayoutGroup.LayoutConstraint.FixedRowCount, 2, TableLayoutGroup.Axis.Horizontal, 5, "0,0 1,0 2,0 0,1 1,1")]
    public void ATableIsFilledInEitherDirection(TableLayoutGroup.LayoutConstraint constraint, int count, TableLayoutGroup.Axis axis, int children, string expected)
    {
        var canvas = new SceneObject("Canvas", true);
        canvas.AddComponent<Canvas>();
        var table = new SceneObject("Table", true);
        var group = table.AddComponent<TableLayoutGroup>();
        (group.Constraint, group.ConstraintCount, group.StartAxis) = (constraint, count, axis);
        table.SetParent(canvas);
        // With pivots at the top left and cells of 10 units, a position divided by 10 is the
        // cell's index.
        table.Rect.Pivot = new Vector2(0, 1);
        table.Rect.SizeDelta = Vector2.Zero;
        for (var i = 0; i < children; i++)
        {
            var child = new SceneObject("Cell", true);
            child.SetParent(table);
            (child.Rect.Pivot, child.Rect.SizeDelta) = (new Vector2(0, 1), new Vector2(10));
        }
        Scenes.Add(canvas);
        m_loop.Step();
        // Y grows upwards, so it is negated to count rows down. Adding 0.5 before the cast rounds,
        // so that 0.9999 doesn't become 0.
        Assert.Equal(expected,
            string.Join(' ', table.Children.Select(child => FormattableString.Invariant($"{(int)(child.Rect.AnchoredPosition.X / 10 + 0.5f)},{(int)(-child.Rect.AnchoredPosition.Y / 10 + 0.5f)}"))));
        // A count below one is raised to 1, as a table can't have fewer columns or rows.
        group.ConstraintCount = -3;
        Assert.Equal(1, group.ConstraintCount);
    }
}
