using Zorth.Client.Startup;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>The maker's logo as the Chinese market has it: with a notice, and long enough to read it.</summary>
public sealed class HealthyGaming : GameScene
{
    private bool m_isOver;

    protected override void Play()
    {
        Market.IsChina = true;
        var logo = Add("MakersLogo");
        logo.Require<QuorbLogoAnimation>().OnAnimationEnd.Add(() => m_isOver = true);
        Then("read it", () => { }, 4.5f);
        ThenSee("it still stands there", () => logo.Find("HealthyGaming")!.Active && !m_isOver);
        Then("wait", () => { }, 2);
        ThenSee("the game goes on", () => m_isOver);
    }

    internal override void Close()
    {
        Market.IsChina = false;
        base.Close();
    }
}
