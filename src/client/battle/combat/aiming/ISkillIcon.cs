using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>A skill's button on the bar. The template "SkillIcon" has one.</summary>
public interface ISkillIcon
{
    SceneObject Object { get; }

    /// <summary>Sets the skill. Called once, before the button appears.</summary>
    void SetSkill(Skill skill);

    /// <summary>Sets the action that is run when the icon is pressed, and once more when it is released.</summary>
    void SetClickAction(Action action);

    /// <summary>While the action runs: whether that is for the press, not for the release.</summary>
    bool IsBeingPressed { get; }

    /// <param name="organic">Whether the player chose it, not the server.</param>
    void SetSelected(bool selected, bool organic);
}
