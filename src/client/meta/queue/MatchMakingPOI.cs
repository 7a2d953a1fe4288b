using System.Collections;
using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Queues;

/// <summary>An arena on the chart that is shown in the queue. The object has the name of the arena's scene. When the battle begins, the chart zooms in on it.</summary>
public sealed class MatchMakingPOI : Behaviour
{
    private const float ZoomSeconds = 1.6f;
    private const float ZoomFactor = 2.6f;

    /// <summary>The opacity of arenas where no battle can take place.</summary>
    private const float Faint = 0.3f;

    [Bound] private ControlGroup m_coast = null!;
    [Bound] private SceneObject m_locked = null!;
    [Bound] private SceneObject m_unlocked = null!;
    [Bound] private SceneObject m_battle = null!;
    [Bound] private Label m_infamy = null!;
    [Bound] private TextLocalizer m_name = null!;

    protected override void OnEnable()
    {
        m_battle.Active = false;
        var infamy = MatchMakingView.MapUnlockInfamy();
        var timedEvent = GetInParents<MatchMakingView>()?.Event;
        var map = StaticData.Maps.LastOrDefault(row => row.FileName == Object.Name && row.Type == MapType.Type.ARENA
            && (timedEvent != null || row.InArenaRotation == true && !(row.MaximumRating < infamy)));
        // An arena that this event doesn't use is shown without a name.
        if (timedEvent != null && map != null && timedEvent.ClientData.game_mode_data?.map_rotation.Contains(map.ID) != true)
            map = null;
        var isLocked = timedEvent == null && map?.MinimumRating > infamy;
        m_locked.Active = map != null && isLocked;
        m_unlocked.Active = map != null && !isLocked;
        m_coast.Opacity = m_unlocked.Active ? 1 : Faint;
        m_name.Object.Active = map != null;
        m_name.TextID = map?.Name;
        m_infamy.Text = StringUtils.FormatInfamy((uint)(map?.MinimumRating ?? 0));
    }

    public void GoToBattle()
    {
        m_battle.Active = true;
        m_coast.Opacity = 1;
        Object.MoveLast();
        StartRoutine(ZoomIn());
    }

    private IEnumerator ZoomIn()
    {
        var chart = Object.Parent!.Rect;
        var (from, scale) = (chart.AnchoredPosition, chart.LocalScale.X);
        for (var t = 0f; t < 1; t += GameTime.Delta / ZoomSeconds)
        {
            var progress = Ease.Apply(EaseKind.InOut, t);
            var zoom = scale * (1 + (ZoomFactor - 1) * progress);
            chart.LocalScale = new Vector3(zoom, zoom, 1);
            // The arena ends up in the middle of the screen.
            chart.AnchoredPosition = Vector2.Lerp(from, Vector2.Zero, progress) - Object.Rect.AnchoredPosition * zoom * progress;
            yield return null;
        }
        AnimationEnd();
    }

    public void AnimationEnd() => GetInParents<MatchMakingView>()?.SetAnimationDone();
}
