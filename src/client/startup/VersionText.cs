using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Startup;

public sealed class VersionText : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;

    protected override void OnStart() => m_text.SetArguments(Bootstrap.ClientVersion);
}
