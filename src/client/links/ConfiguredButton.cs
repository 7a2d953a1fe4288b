using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Links;

/// <summary>Hides its button unless the server's configuration has the address of the page that it opens.</summary>
public sealed class ConfiguredButton : Behaviour
{
    [Bound] private string m_key = "";

    protected override void OnStart() => Object.Active = !string.IsNullOrEmpty(StaticData.GetConfigStringOrDefault(m_key, null));
}
