using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Tells the label's text which version this is.</summary>
public sealed class VersionText : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;

    protected override void OnStart() => m_text.SetArguments(Bootstrap.ClientVersion);
}
