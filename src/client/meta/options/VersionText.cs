using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Tells the label's text which version this is.</summary>
public sealed class VersionText : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;

    protected override void OnStart() => m_text.SetArguments(Bootstrap.ClientVersion);
}
