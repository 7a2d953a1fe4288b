using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Shops;

/// <summary>One of the chests on the sea's ground.</summary>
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

    /// <summary>Its place in the row, from 0.</summary>
    public int Index { get; set; }

    /// <summary>Its part of the ground, which can move and grow; the row counts with the chest itself.</summary>
    public Transform Place => m_place.Transform;

    /// <summary>What lies there.</summary>
    public Transform Body => m_pulse.Transform;

    public void Clicked() => GetInParents<TreasureDive>()?.ChestButtonClicked(Index);

    /// <param name="isRich">It shines on levels with rich treasure.</param>
    /// <param name="rests">After a mine none throbs, and the one that held it is gone.</param>
    public void ShowClosed(bool isRich, bool rests)
    {
        Object.Active = true;
        m_pulse.Enabled = !rests;
        m_burst.DestroyChildren();
        (Place.LocalPosition, Place.LocalScale) = (Vector3.Zero, Vector3.One);
        (Body.LocalPosition, Body.LocalScale) = (Vector3.Zero, Vector3.One);
        m_closed.Active = true;
        m_light.Active = isRich;
        m_mine.Active = m_content.Object.Active = false;
        m_pulse.MinScale = isRich ? 0.96f : 0.98f;
        m_pulse.MaxScale = isRich ? 1.06f : 1.02f;
    }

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

    /// <summary>It is gone, and what was in it comes out.</summary>
    public void Break()
    {
        Body.LocalScale = Vector3.Zero;
        Burst(1);
    }

    /// <summary>What it held, as it is seen now, for its way to the catch.</summary>
    public SceneObject TakeContent(SceneObject road)
    {
        var content = m_content.Object.Copy(road);
        (content.Transform.Position, content.Transform.LocalScale) = (Body.Position, Body.LocalScale);
        Body.LocalScale = Vector3.Zero;
        return content;
    }

    /// <summary>It has just come, and air rises from it.</summary>
    public void Bubble()
    {
        m_bubbles.Active = false;
        m_bubbles.Active = true;
    }

    /// <summary>It throbs no more.</summary>
    public void Stop()
    {
        m_pulse.Enabled = false;
        Body.LocalScale = Vector3.One;
    }
}
