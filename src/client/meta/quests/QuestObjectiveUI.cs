using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Quests;

/// <summary>One of several objectives of a quest, with a check mark when it is reached.</summary>
public sealed class QuestObjectiveUI : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject m_reached = null!;

    public void Prepare(bool reached, string text, params object[] arguments)
    {
        m_text.SetTextAndArguments(text, arguments);
        SetReached(reached);
    }

    public void SetReached(bool reached) => m_reached.Active = reached;
}
