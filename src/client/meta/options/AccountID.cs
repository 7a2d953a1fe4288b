using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Shows the account's id, which customer support may ask for. A button copies it.</summary>
public sealed class AccountID : Behaviour
{
    [Bound] private Label m_text = null!;
    [Bound] private SceneObject? m_copySucceededAlert;

    protected override void OnEnable() => m_text.Text = Bootstrap.AccountGUID;

    public void CopyIDToClipboard() => ClipboardTool.ExportString(Bootstrap.AccountGUID, m_copySucceededAlert);
}
