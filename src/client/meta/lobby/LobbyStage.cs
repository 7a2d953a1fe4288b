using Zorth.Engine;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>The pier behind the lobby's screen. It is shown only while that is open.</summary>
public sealed class LobbyStage : Behaviour
{
    public static void Show(bool show) => Scenes.FindOne<LobbyStage>(true)?.Object.Active = show;
}
