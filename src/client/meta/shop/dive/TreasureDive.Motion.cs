/*
 * Plays the dive's transitions as coroutines: a reward flying to the list, a mine filling the
 * screen, the row closing up and the depth gauge turning. All of them run on Animate, which passes
 * progress from 0 to 1 to a callback once per frame. They move the objects already on screen and
 * then call Prepare, or GenerateLevelNumbers for the gauge, to draw the new state. A shared time
 * scale sets their speed, and a click during movement raises it.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Shops;

// The part for animations: opening chests, the mine, the depth gauge. A click speeds them up.
public sealed partial class TreasureDive
{
    private const int NumbersPerRound = 12;
    private const float NumbersRadius = 200;
    private const float SecondsToLook = 2;
    /// <summary>
    /// At this scale a frame of 0.016 seconds counts as 1.6, so each animation here ends within a
    /// frame or so, yet still reaches its final state.
    /// </summary>
    private const float Quick = 100;
    private const double LongestClick = 0.5;
    /// <summary>
    /// A share of the screen's height: on a screen 1080 high, the pointer may move 54 between press
    /// and release.
    /// </summary>
    private const float WidestClick = 0.05f;

    /// <summary>The size of a reward in the list of all that was found, compared to its size in the chest.</summary>
    private const float SizeInCatch = 0.55f;

    [Bound] private SceneObject m_levelNumbersRoulette = null!;
    [Bound] private SceneObject m_levelNumberTemplate = null!;

    /// <summary>The parent of rewards while they fly from a chest to the list.</summary>
    [Bound] private SceneObject m_road = null!;

    /// <summary>A light effect where a reward arrives.</summary>
    [Bound] private SceneObject m_light = null!;

    /// <summary>
    /// Read anew in each frame, so a click also speeds up an animation that is already running.
    /// </summary>
    private static float Step => GameTime.Delta * WaitForSecondsResultsScreen.timeScale;

    private static IEnumerator Animate(float seconds, Action<float> move)
    {
        for (var t = 0f; t < seconds; t += Step)
        {
            move(t / seconds);
            yield return null;
        }
        // The loop stops short of 1, so this call guarantees the exact end state, however long the
        // frames are. With 0 seconds it is the only call, and no frame passes.
        move(1);
    }

    private static IEnumerator Wait(float seconds) => Animate(seconds, _ => { });

    /// <summary>
    /// Starts and ends slowly: 0.25 gives about 0.16, 0.5 gives 0.5 and 0.75 gives about 0.84.
    /// </summary>
    private static float Ease(float t) => t * t * (3 - 2 * t);

    public void OnPointerPress(PointerEvent e) { }

    public void OnPointerRelease(PointerEvent e)
    {
        if (GameTime.RealTime - e.PressTime <= LongestClick && Vector2.Distance(e.Position, e.PressPosition) <= WidestClick * Device.ScreenHeight)
            SkipToNextPhase();
    }

    public void SkipToNextPhase()
    {
        // A click while nothing moves is ignored, so it can't speed up a later animation in
        // advance.
        if (m_isMoving)
            WaitForSecondsResultsScreen.timeScale = Quick;
    }

    /// <summary>Opens all chests. The reward of the chosen one flies to the list.</summary>
    private IEnumerator Reveal(TOFResult result)
    {
        // Read once, so that all steps use the same chest even if Opened changes during the waits.
        var chosen = TreasureDiveController.Opened;
        m_question.Object.Active = false;
        PrepareRow(result.all_rewards.Count);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.BoxOpenEvent);
        for (var i = 0; i < m_chests.Count; i++)
            m_chests[i].ShowContent(result.all_rewards[i]);
        // The chosen chest grows to 1.3 and the others shrink to 0.8, the size from which
        // FlyToList shrinks them further. ShowContent has stopped the pulse, which would otherwise
        // work on the same object.
        yield return Animate(0.2f, t => Resize(i => 1 + (i == chosen ? 0.3f : -0.2f) * Ease(t)));
        yield return Wait(SecondsToLook);
        if (chosen >= 0 && chosen < m_chests.Count)
            yield return FlyToList(m_chests[chosen], result.all_rewards[chosen]);
        yield return Wait(0.3f);
        AudioPlayerWrapper.PostEvent("ui/treasuredive/treasuredive_newchestsappear");
        Prepare();
        m_chests.ForEach(chest => chest.Bubble());
        // Appear scales Place, not Body, so it doesn't disturb the pulse of closed chests.
        yield return Animate(0.4f, t => Appear(Ease(t)));
    }

    /// <summary>Lets a reward fly to its place in the list, which scrolls there.</summary>
    private IEnumerator FlyToList(DiveChest chest, Reward reward)
    {
        var entries = ShowCatch(m_rewardsContainer);
        var place = TreasureDiveController.Catch.ToList().FindIndex(found => found.IsLike(reward));
        if (place < 0)
            yield break;
        var (entry, found) = (entries[place], TreasureDiveController.Catch[place]);
        // Prepared here with the amount that is still on its way, and again without it on arrival.
        entry.Prepare(found, TreasureDiveController.AmountOf(reward));
        // The new entry needs its final place now, because the scroll target and the flight are
        // computed from it.
        Layout.RebuildNow(m_rewardsScroll.Object);
        var treasure = chest.TakeContent(m_road);
        var (from, size) = (treasure.Transform.Position, treasure.Transform.LocalScale.X);
        var (before, after) = (m_rewardsScroll.HorizontalPosition, PositionFor(entry));
        // Scrolling ends at half time, when the reward has gone a quarter of the way. The target
        // is read in each frame because the entry moves with the scrolling list. The chosen chest
        // stays at 0, as TakeContent has hidden it and Resize sets all chests.
        yield return Animate(0.7f, t =>
        {
            m_rewardsScroll.HorizontalPosition = before + (after - before) * Ease(Math.Min(1, t * 2));
            Resize(i => m_chests[i] == chest ? 0 : 0.8f * (1 - Ease(t)));
            var now = size + (SizeInCatch - size) * t;
            (treasure.Transform.Position, treasure.Transform.LocalScale) = (Vector3.Lerp(from, entry.Transform.Position, t * t), new Vector3(now, now, 1));
        });
        treasure.Destroy();
        entry.Prepare(found);
        // After a skip, the sound and flare are left out.
        if (WaitForSecondsResultsScreen.timeScale < Quick)
        {
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.RaffleMoveEvent);
            m_light.Transform.Position = entry.Transform.Position;
            if (BaseItemIcon.LoadOpenEffect(entry.Rarity) is { } flare)
            {
                flare.SetParent(m_light);
                flare.Destroy(2);
            }
        }
        yield return Animate(0.3f, t => entry.Transform.LocalScale = new Vector3(1 + 0.25f * MathF.Sin(t * MathF.PI)));
    }

    /// <summary>The scroll position at which an entry of the list is visible.</summary>
    private float PositionFor(TreasureDiveItemReward entry)
    {
        var (all, seen) = (m_rewardsContainer.Rect.Width, m_rewardsScroll.Viewport.Width);
        var (now, at, half) = (m_rewardsScroll.HorizontalPosition, entry.Transform.LocalPosition.X, entry.Object.Rect.Width / 2);
        var hidden = all - seen;
        // Stays put if the whole list fits or the entry is fully in view; otherwise centres it as
        // far as the ends allow. With a list of 1000, a view of 400 and position 0.5, 300 to 700
        // is visible; an entry from 650 to 750 gives (700 - 200) / 600, about 0.83.
        return hidden <= 0 || at - half >= now * hidden && at + half <= now * hidden + seen ? now : Math.Clamp((at - seen / 2) / hidden, 0, 1);
    }

    /// <summary>Scales all chests while they appear.</summary>
    private void Appear(float size) => m_chests.ForEach(chest => chest.Place.LocalScale = new Vector3(size, size, 1));

    private void Resize(Func<int, float> size)
    {
        for (var i = 0; i < m_chests.Count; i++)
            m_chests[i].Body.LocalScale = new Vector3(size(i), size(i), 1);
    }

    /// <summary>Lets the mine come out of its chest and fill the screen.</summary>
    private IEnumerator Fail()
    {
        m_claimButton.Active = false;
        m_question.Object.Active = false;
        var chosen = TreasureDiveController.Opened;
        m_chests.ForEach(chest => chest.Stop());
        var from = chosen >= 0 && chosen < m_chests.Count ? m_chests[chosen].Transform.Position : m_failMine.Position;
        if (chosen >= 0 && chosen < m_chests.Count)
            m_chests[chosen].Break();
        AudioPlayerWrapper.PostEvent("ui/treasuredive/treasuredive_minetriggered");
        m_failure.Active = true;
        // The centre of its parent is where the mine ends up. Animate moves it back to the chest
        // before the first frame passes, so it doesn't flash there.
        m_failMine.LocalPosition = Vector3.Zero;
        var to = m_failMine.Position;
        yield return Animate(0.7f, t =>
        {
            // Fast at first, then slowing: at half time progress is about 0.71, the scale 0.77 and
            // the dimming 0.42.
            var progress = MathF.Sin(t * MathF.PI / 2);
            m_failMine.Position = Vector3.Lerp(from, to, progress);
            m_failMine.LocalScale = new Vector3(0.2f + 0.8f * progress, 0.2f + 0.8f * progress, 1);
            m_dimming.Colour = m_dimming.Colour with { A = 0.6f * progress };
        });
        Prepare();
    }

    /// <summary>Goes on after a mine: it disappears, and the other chests close the gap.</summary>
    private IEnumerator ContinueDive(TOFState state)
    {
        m_isMoving = true;
        // With no mine on screen, or a state that has failed, there is no gap to close, so the row
        // is redrawn and grows a little.
        if (!m_failure.ActiveInScene || state.failed)
        {
            Prepare();
            yield return Animate(0.3f, t => Appear(0.7f + 0.3f * Ease(t)));
            yield break;
        }
        var gap = TreasureDiveController.Opened;
        // Half the distance between neighbours. In a centred row at -400, -200, 0, 200 and 400
        // with the gap at index 1, the others move by 100 to -300, -100, 100 and 300, which is a
        // centred row of four. A single chest has no neighbour to measure.
        var half = m_chests.Count > 1 ? (m_chests[1].Transform.LocalPosition - m_chests[0].Transform.LocalPosition) / 2 : Vector3.Zero;
        if (gap >= 0 && gap < m_chests.Count)
            m_chests[gap].Place.LocalScale = Vector3.Zero;
        yield return Animate(0.5f, t =>
        {
            m_failMine.LocalScale = new Vector3(1 - Ease(t), 1 - Ease(t), 1);
            m_dimming.Colour = m_dimming.Colour with { A = 0.6f * (1 - t) };
            for (var i = 0; i < m_chests.Count; i++)
                m_chests[i].Place.LocalPosition = half * (i < gap ? Ease(t) : -Ease(t));
        });
        Prepare();
    }

    /// <summary>Places the numbers on the depth gauge: the current level on the left, deeper ones after it clockwise.</summary>
    private void GenerateLevelNumbers(TOFState state)
    {
        m_levelNumbersRoulette.DestroyChildren();
        // Undoes the turn that AnimateLevelGauge leaves behind.
        m_levelNumbersRoulette.Transform.LocalAngles = Vector3.Zero;
        for (var i = 0; i < NumbersPerRound; i++)
        {
            // Steps of 30 degrees: the current level at 180, the third after it at 90 on top, the
            // ninth at -90 at the bottom. That makes ten numbers at most, and fewer near
            // max_level: level 5 of 8 shows 5 to 8.
            var (level, angle) = (state.level + i, 180 - i * 360f / NumbersPerRound);
            if (angle < -90 || level > state.max_level)
                return;
            var number = m_levelNumberTemplate.Copy(m_levelNumbersRoulette);
            number.Active = true;
            number.Find("Text")!.Require<Label>().Text = level.ToString(CultureInfo.InvariantCulture);
            number.Find("Mark")!.Active = state.loot_levels.Exists(rich => rich.level == level);
            var radians = angle * MathF.PI / 180;
            number.Rect.AnchoredPosition = new Vector2(MathF.Cos(radians), MathF.Sin(radians)) * NumbersRadius;
        }
    }

    private IEnumerator AnimateLevelGauge(TOFState state)
    {
        var (before, water) = (m_backgroundImage.Colour, WaterAt(state));
        yield return Animate(0.8f, t =>
        {
            // Turns the old numbers by one step, which brings the next level from 150 to 180
            // degrees. The numbers generated afterwards, without rotation, then stand in the same
            // places, so the swap isn't visible when the level has risen by one.
            m_levelNumbersRoulette.Transform.LocalAngles = new Vector3(0, 0, 360f / NumbersPerRound * Ease(t));
            m_backgroundImage.Colour = Colour.Mix(before, water, t);
        });
        AudioPlayerWrapper.PostEvent("ui/treasuredive/treasuredive_depthgauge_tick");
        GenerateLevelNumbers(state);
    }
}
