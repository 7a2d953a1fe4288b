/*
 * Finds the map row whose FileName equals this object's name, and from it shows the mark as locked
 * or unlocked. GoToBattle starts the swelling, whose end is reported to the parent
 * MatchMakingView.
 */
using System.Collections;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The mark of one arena on the chart, named like the map's scene. It swells when the battle is there.</summary>
public sealed class MatchMakingPOI : Behaviour
{
    [Bound] private SceneObject m_locked = null!;
    [Bound] private SceneObject m_unlocked = null!;
    [Bound] private SceneObject m_battle = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private TextLocalizer m_name = null!;

    protected override void OnEnable()
    {
        m_battle.Active = false;
        if (StaticData.Maps.FirstOrDefault(row => row.FileName == Object.Name) is not { } map)
            return;
        m_name.TextID = map.Name;
        // A missing InArenaRotation locks the arena, but a missing MinimumRating doesn't, since
        // comparing null gives false.
        var isLocked = map.InArenaRotation != true || map.MinimumRating > MatchMakingView.MapUnlockInfamy();
        m_locked.Active = isLocked;
        m_unlocked.Active = !isLocked;
        m_infamy.Text = StringUtils.FormatInfamy((uint)(map.MinimumRating ?? 0));
    }

    public void GoToBattle()
    {
        m_battle.Active = true;
        Object.MoveLast();
        StartRoutine(Fly());
    }

    private IEnumerator Fly()
    {
        // Takes 1.2 seconds. OutBack overshoots, so the scale passes 1.8 before it settles near
        // it.
        for (var t = 0f; t < 1; t += GameTime.Delta / 1.2f)
        {
            Transform.LocalScale = new(1 + 0.8f * Ease.Apply(EaseKind.OutBack, t));
            yield return null;
        }
        AnimationEnd();
    }

    public void AnimationEnd() => GetInParents<MatchMakingView>()?.SetAnimationDone();
}
