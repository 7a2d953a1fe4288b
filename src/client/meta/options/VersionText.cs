using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Inserts the game's version into a text.</summary>
public sealed class VersionText : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;

    protected override void OnStart() => m_text.SetArguments(Bootstrap.ClientVersion);
}
