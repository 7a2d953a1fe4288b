using System.Runtime.CompilerServices;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>A scene with the game's texts and tables, and with the layers for dialogs and tooltips.</summary>
public abstract class GameScene : TestScene
{
    private bool m_wasThreaded;

    /// <summary>For tests that play with other texts: changes the table as it is read.</summary>
    internal static Func<string?, string?> ChangeTexts { get; set; } = table => table;

    /// <summary>The object that dialogs live below.</summary>
    protected SceneObject Dialogs { get; private set; } = null!;

    protected static DialogManager Manager => DialogManager.Instance!;

    /// <summary>What the open tooltip says; empty without one.</summary>
    protected static string Tip => Engine.Scenes.FindTagged("TopmostCanvas")!.Find("ToolTip/Text")?.Require<Label>().Text ?? "";

    internal sealed override bool HasTexts => true;

    protected sealed override void Show()
    {
        Localization.Instance.Reset();
        Localization.Instance.Load("localization", name => ChangeTexts(ReadBuiltIn(name)), false);
        StaticData.Load(ReadBuiltIn);
        ZorthOptions.LoadDefaults(StaticData.Config);
        Dialogs = Add("Layers").Find("Dialogs")!;
        Play();
    }

    private static string? ReadBuiltIn(string name) => Assets.ReadBuiltIn(name) is { } bytes ? System.Text.Encoding.UTF8.GetString(bytes) : null;

    /// <summary>Builds what the scene is about and tells its steps.</summary>
    protected abstract void Play();

    /// <summary>The harbour's screens without what lies over the ship. They have a canvas of their own, and dialogs of their own in it.</summary>
    protected SceneObject OpenHub()
    {
        Dialogs.Parent!.DestroyNow();
        var hub = Content.Load<SceneObject>("Hub")!.CopyDetached("Hub");
        Engine.Scenes.Add(hub);
        hub.Find("Harbour/Ship")!.Active = hub.Find("Harbour/TopBar")!.Active = false;
        Account.Current.IsMapShown = true;
        return hub;
    }

    /// <summary>A line to nowhere, for what hears the server.</summary>
    private RealtimeConnection Line
    {
        get
        {
            if (field != null)
                return field;
            m_wasThreaded = RealtimeConnection.IsMultiThreaded;
            RealtimeConnection.IsMultiThreaded = false;
            return field = SceneObject.Create("Connection").AddComponent<RealtimeConnection>();
        }
        set;
    }

    /// <summary>For what listens from its first moment on.</summary>
    protected void Connect() => _ = Line;

    /// <summary>Adds something that hears the server all through the game.</summary>
    protected T Listen<T>() where T : Component, new() => Line.Object.AddComponent<T>();

    /// <summary>Takes a message as if the server had sent it.</summary>
    protected void Tell(object message) => Line.RTC.Hear(message);

    internal override void Close()
    {
        if (RealtimeConnection.Instance.IsAlive())
        {
            RealtimeConnection.Instance.Object.DestroyNow();
            RealtimeConnection.IsMultiThreaded = m_wasThreaded;
        }
        base.Close();
    }

    protected void ThenTap(string path, float seconds = 0.3f) => Then("tap " + path[(path.LastIndexOf('/') + 1)..], () => Tap(Dialogs.Find(path) ?? Find(path)), seconds);

    protected void ThenSee(string what, Func<bool> holds, [CallerArgumentExpression(nameof(holds))] string wanted = "") =>
        Then(what, () => Assert.True(holds(), "not so: " + wanted.Replace("() => ", "")), 0);

    protected void ThenEscape() => ThenPress(Key.Escape);

    protected void ThenPress(Key key) => Then("press " + key, () =>
    {
        Input.TellKey(key, true);
        Input.TellKey(key, false);
    }, 0.1f);
}
