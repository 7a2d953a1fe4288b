using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Lets the player choose among several accounts. The game then restarts and logs in with the chosen one.</summary>
public sealed class AccountSelectionList : Behaviour
{
    [Bound] private SceneObject m_rootObject = null!;
    [Bound] private SceneObject m_accountList = null!;
    [Bound] private SceneObject m_button = null!;
    [Bound] private Picture m_background = null!;
    private GaussianBlur? m_blur;

    protected override void OnEnable()
    {
        m_blur = Scenes.FindNamed("UICamera")?.Get<GaussianBlur>();
        // Without a camera that can be blurred, the background stays as it is: dimmed.
        if (m_blur == null)
            return;
        m_blur.BlurredImage = m_background;
        m_blur.StartBlurring();
    }

    protected override void OnStart()
    {
        m_rootObject.KeepAcrossScenes();
        foreach (var account in Bootstrap.Instance?.Accounts ?? [])
        {
            var button = m_button.Copy(m_accountList);
            button.Active = true;
            button.Require<AccountSelectionButton>().Prepare(account, m_rootObject);
        }
    }

    protected override void OnDisable()
    {
        if (!m_blur.IsAlive())
            return;
        m_blur.StopBlurring();
        m_blur.Enabled = false;
    }
}
