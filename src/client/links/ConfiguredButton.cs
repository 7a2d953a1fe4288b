using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Links;

/// <summary>Takes its button away unless the server's configuration names the page that it leads to.</summary>
public sealed class ConfiguredButton : Behaviour
{
    [Bound] private string m_key = "";

    protected override void OnStart() => Object.Active = !string.IsNullOrEmpty(StaticData.GetConfigStringOrDefault(m_key, null));
}
