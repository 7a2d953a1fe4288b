using Zorth.Engine;
using Zorth.Rules.Match;
using Mode = Zorth.Rules.Match.ArenaRulesExtensions.GameMode;

namespace Zorth.Client.Meta.Results;

/// <summary>The columns of a results table, in a row or in its header. Hides those that the game mode doesn't need.</summary>
public sealed class ResultColumns : Behaviour
{
    [Bound] private float m_infamyWidth = 120;
    [Bound] private SceneObject? m_kills;
    [Bound] private SceneObject? m_captures;
    [Bound] private SceneObject? m_flags;
    [Bound] private SceneObject? m_infamy;

    private float? m_home;
    private bool m_hasInfamy;

    public void Prepare(Data.ArenaRules? rules, bool hasInfamy)
    {
        var mode = rules.GuessGameMode();
        m_captures?.Active = mode == Mode.POINT_CONTROL;
        m_flags?.Active = mode == Mode.CAPTURE_THE_FLAG;
        m_kills?.Active = mode is not (Mode.POINT_CONTROL or Mode.CAPTURE_THE_FLAG);
        m_infamy?.Active = hasInfamy;
        m_home ??= Object.Rect.AnchoredPosition.X;
        m_hasInfamy = hasInfamy;
        Place();
    }

    /// <summary>Places the columns again, since the width of the screen may become known only after the rows were filled.</summary>
    protected override void OnLateUpdate() => Place();

    private void Place()
    {
        if (m_home is { } home)
            Object.Rect.AnchoredPosition = Object.Rect.AnchoredPosition with { X = home + (m_hasInfamy ? 0 : m_infamyWidth) };
    }
}
