using Zorth.Client.Accounts;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Results;

/// <summary>One of the empty places above the results that fill up one after the other.</summary>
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
