using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>A skill's button on the bar; "SkillIcon" carries one.</summary>
public interface ISkillIcon
{
    SceneObject Object { get; }

    /// <summary>Told once, before the button appears.</summary>
    void SetSkill(Skill skill);

    void SetClickAction(Action action);

    /// <param name="organic">The player chose it, not the server.</param>
    void SetSelected(bool selected, bool organic);
}
