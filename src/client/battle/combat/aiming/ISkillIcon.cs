using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>A skill's button on the bar; "SkillIcon" carries one.</summary>
public interface ISkillIcon
{
    SceneObject Object { get; }

    /// <summary>Told once, before the button appears.</summary>
    void SetSkill(Skill skill);

    /// <summary>Done when the icon is pressed and once more when it is let go.</summary>
    void SetClickAction(Action action);

    /// <summary>The action is done for the press, not for letting go.</summary>
    bool IsBeingPressed { get; }

    /// <param name="organic">The player chose it, not the server.</param>
    void SetSelected(bool selected, bool organic);
}
