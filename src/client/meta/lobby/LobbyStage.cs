using Zorth.Engine;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>The pier in the harbour's world on which the captains of a custom battle stand; it is there while their screen is open.</summary>
public sealed class LobbyStage : Behaviour
{
    public static void Show(bool show) => Scenes.FindOne<LobbyStage>(true)?.Object.Active = show;
}
