using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.StandIns;

namespace Zorth.Scenes;

public sealed class EntryTests
{
    [Theory]
    [InlineData("Permissions", false)]
    [InlineData("permissionsLook", true)]
    public void The_start_waits_only_where_the_player_is_asked(string template, bool waits)
    {
        using var loop = new HeadlessLoop();
        using var phone = new Phone();
        Preferences.Open(null);
        AppController.IsLoadingScene = false;
        Engine.Scenes.Add(Content.Load<SceneObject>(template)!.CopyDetached("Permissions"));
        SceneObject.Create("Entry").AddComponent<EntryPoint>();
        loop.Step();
        Assert.Equal(!waits, AppController.IsLoadingScene);
        phone.OpenSettings();
        GameLoop.TellPause(false);
        loop.Step(3);
        Assert.True(AppController.IsLoadingScene);
        AppController.IsLoadingScene = false;
    }
}
