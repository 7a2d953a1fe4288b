using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Results;
using Zorth.Client.Social.Friendships;

namespace Zorth.Scenes;

/// <summary>The picture of a result before there was a battle: a made-up one, and the map stays what it was.</summary>
public sealed class SharePreview : GameScene
{
    protected override void Play()
    {
        var harbour = PlayedMap.CurrentMap = new Proto.LoadMap { self_client_id = 7 };
        PlayedMap.PlayerTeam = 1;
        PlayerName.Name = "Marlow";
        Listen<SocialController>();
        Then("a made-up result", () =>
        {
            ShareResults.Share(null);
            Assert.Single(Engine.Scenes.FindAll<ResultPlayerStats>());
        }, 0.6f);
        ThenSee("its picture is offered, and nothing stays of the tables", () => Dialogs.Find("ShareDialog") is { Active: true } && Engine.Scenes.FindAll<ShareResults>().Count == 0);
        Then("and the harbour is still there", () => Assert.Same(harbour, PlayedMap.CurrentMap), 0);
    }
}
