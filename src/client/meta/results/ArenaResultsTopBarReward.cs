using Zorth.Client.Accounts;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Results;

/// <summary>A place for a reward above the results, such as a star. It is empty until <see cref="Enable"/>.</summary>
public sealed class ArenaResultsTopBarReward : Behaviour
{
    [Bound] private Image m_emptyImage = null!;
    [Bound] private Image m_fullImage = null!;
    [Bound] private Animator m_animator = null!;

    public void Prepare(ResourceType.Type resource) =>
        m_emptyImage.Sprite = m_fullImage.Sprite = ZorthResources.GetLargeIcon(resource) ?? ZorthResources.GetIcon(resource);

    public void Enable()
    {
        m_fullImage.Object.Active = true;
        m_animator.SetTrigger("in");
    }
}
