using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>Closes the crew's screen and returns to the harbour.</summary>
public sealed class CrewBackButton : Behaviour
{
    [Bound] private SceneObject m_view = null!;

    public void OnClick() => m_view.Active = false;
}
