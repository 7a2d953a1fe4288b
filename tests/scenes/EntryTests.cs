/*
 * Checks that a desktop begins to load after one step, while a phone begins only once its settings
 * were opened and the pause has ended.
 */
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.StandIns;

namespace Zorth.Scenes;

public sealed class EntryTests
{
    /// <summary>A desktop loses no frame.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheStartWaitsForPermissionsOnAPhoneOnly(bool isPhone)
    {
        using var loop = new HeadlessLoop();
        using var phone = isPhone ? new Phone() : null;
        Preferences.Open(null);
        AppController.IsLoadingScene = false;
        Content.Load<SceneObject>("entryLook")!.Copy();
        loop.Step();
        Assert.Equal(!isPhone, AppController.IsLoadingScene);
        phone?.OpenSettings();
        GameLoop.TellPause(false);
        loop.Step(3);
        Assert.True(AppController.IsLoadingScene);
        // The flag is static, so it is cleared again for whatever runs next.
        AppController.IsLoadingScene = false;
    }
}
