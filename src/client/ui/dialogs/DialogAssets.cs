using System.Runtime.CompilerServices;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>
/// The dialogs of the game by name. Each is built from its template, NAME.xml below content/templates, when it is first
/// asked for, and then waits inactive below this object. A name without a template gives null.
/// </summary>
public sealed class DialogAssets : SingletonBehaviour<DialogAssets>
{
    private readonly Dictionary<string, SceneObject?> m_dialogs = [];

    public SceneObject? ConfirmationDialog => Get();
    public SceneObject? GenericConfirmationDialog => Get();
    public SceneObject? PlayerInfoDialog => Get();
    public SceneObject? OfferDialog => Get();
    public SceneObject? NewSeasonDialog => Get();
    public SceneObject? SeasonRewardDialog => Get();
    public SceneObject? WelcomeToTopLeagueDialog => Get();
    public SceneObject? IntroducingSeasonsDialog => Get();
    public SceneObject? BattleMenu => Get();
    public SceneObject? ShipPieceShopDialog => Get();

    public SceneObject? Get([CallerMemberName] string name = "")
    {
        if (m_dialogs.TryGetValue(name, out var dialog))
            return dialog;
        return m_dialogs[name] = Make(name, name);
    }

    private SceneObject? Make(string template, string? name = null)
    {
        if (Content.Load<SceneObject>(template)?.CopyDetached(name) is not { } dialog)
            return null;
        dialog.Active = false;
        dialog.SetParent(Object);
        return dialog;
    }

    /// <summary>Builds another instance of a dialog that is in use from its template.</summary>
    internal static SceneObject MakeAnother(SceneObject dialog) =>
        Instance is { } me && me.m_dialogs.FirstOrDefault(entry => entry.Value == dialog).Key is { } name && me.Make(name) is { } another
            ? another : throw new InvalidOperationException($"{dialog} is shown already, and has no template");

    /// <summary>The dialog by its name, for a class's Create; throws if it has no template.</summary>
    public static SceneObject Require(string name) =>
        (Instance ?? throw new InvalidOperationException("This scene has no dialogs")).Get(name)
        ?? throw new InvalidOperationException($"There is no template \"{name}\"");
}
