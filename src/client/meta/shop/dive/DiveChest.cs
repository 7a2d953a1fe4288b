using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Shops;

/// <summary>A chest of the treasure dive.</summary>
public sealed class DiveChest : Behaviour
{
    [Bound] private SceneObject m_place = null!;
    [Bound] private SceneObject m_closed = null!;
    [Bound] private SceneObject m_light = null!;
    [Bound] private SceneObject m_mine = null!;
    [Bound] private TreasureDiveItemReward m_content = null!;
    [Bound] private SinScaler m_pulse = null!;
    [Bound] private SceneObject m_burst = null!;
    [Bound] private SceneObject m_bubbles = null!;

    /// <summary>The chest's position in the row, from 0.</summary>
    public int Index { get; set; }

    /// <summary>The part that animations move and scale. The chest's own object is placed by the row's layout.</summary>
    public Transform Place => m_place.Transform;

    /// <summary>The picture of the chest.</summary>
    public Transform Body => m_pulse.Transform;

    public void Clicked() => GetInParents<TreasureDive>()?.ChestButtonClicked(Index);

    /// <param name="isRich">Whether the level has better rewards: the chest then shines.</param>
    /// <param name="isStill">Whether the chest doesn't move, because the player has hit a mine.</param>
    public void ShowClosed(bool isRich, bool isStill)
    {
        Object.Active = true;
        m_pulse.Enabled = !isStill;
        m_burst.DestroyChildren();
        (Place.LocalPosition, Place.LocalScale) = (Vector3.Zero, Vector3.One);
        (Body.LocalPosition, Body.LocalScale) = (Vector3.Zero, Vector3.One);
        m_closed.Active = true;
        m_light.Active = isRich;
        m_mine.Active = m_content.Object.Active = false;
        m_pulse.MinScale = isRich ? 0.96f : 0.98f;
        m_pulse.MaxScale = isRich ? 1.06f : 1.02f;
    }

    /// <summary>Opens the chest and shows its reward or mine.</summary>
    public void ShowContent(Reward reward)
    {
        Stop();
        var isMine = TreasureDiveController.IsMine(reward);
        m_closed.Active = m_light.Active = false;
        m_mine.Active = isMine;
        m_content.Object.Active = !isMine;
        if (!isMine)
            m_content.Prepare(reward);
        Burst(isMine ? 1 : m_content.Rarity);
    }

    private void Burst(int rarity) => BaseItemIcon.LoadOpenEffect(rarity)?.SetParent(m_burst);

    /// <summary>Plays an explosion and hides the chest.</summary>
    public void Break()
    {
        Body.LocalScale = Vector3.Zero;
        Burst(1);
    }

    /// <summary>Copies the reward's picture to another object, which then can animate it, and hides the chest.</summary>
    public SceneObject TakeContent(SceneObject parent)
    {
        var content = m_content.Object.Copy(parent);
        (content.Transform.Position, content.Transform.LocalScale) = (Body.Position, Body.LocalScale);
        Body.LocalScale = Vector3.Zero;
        return content;
    }

    /// <summary>Plays the effect for a new chest, with rising air bubbles.</summary>
    public void Bubble()
    {
        m_bubbles.Active = false;
        m_bubbles.Active = true;
    }

    /// <summary>Stops the chest's movement.</summary>
    public void Stop()
    {
        m_pulse.Enabled = false;
        Body.LocalScale = Vector3.One;
    }
}
