using System.Numerics;
using Zorth.Engine;

namespace Zorth.Meta;

/// <summary>The quay behind the shop's pages: the harbour grows soft, and a second camera at the same place sees the page's own set sharply.</summary>
public sealed class ShopStage : Behaviour
{
    [Bound] private Transform m_eye = null!;
    [Bound] private Vector3 m_from;
    [Bound] private Vector3 m_turn;
    [Bound] private SceneObject m_sets = null!;
    private Vector3 m_placeBefore, m_turnBefore;

    protected override void OnEnable()
    {
        (m_placeBefore, m_turnBefore) = (m_eye.LocalPosition, m_eye.LocalAngles);
        (m_eye.LocalPosition, m_eye.LocalAngles) = (m_from, m_turn);
    }

    protected override void OnDisable()
    {
        if (m_eye.Object.IsAlive())
            (m_eye.LocalPosition, m_eye.LocalAngles) = (m_placeBefore, m_turnBefore);
    }

    public void Show(string name)
    {
        foreach (var set in m_sets.Children)
            set.Active = set.Name == name;
    }
}
