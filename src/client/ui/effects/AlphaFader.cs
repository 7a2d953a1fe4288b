using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Fades everything below an object together.</summary>
public sealed class AlphaFader : Behaviour
{
    private ControlGroup? m_group;

    public void SetAlpha(float alpha) => (m_group ??= Object.GetOrAdd<ControlGroup>()).Opacity = alpha;
}
