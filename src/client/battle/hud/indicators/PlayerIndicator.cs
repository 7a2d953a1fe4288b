using System.Collections;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Ray = Zorth.Engine.Ray;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows a ship's name, health and buffs over the ship. While the ship is out of view, an arrow near the player's own ship points to it.</summary>
[UpdateOrder(UpdateOrders.Signs)]
public sealed class PlayerIndicator : Behaviour, IShipMark
{
    /// <summary>The scale of the target's indicator, which is larger than the others.</summary>
    private const float TargetScale = 1.15f;

    /// <summary>The opacity of the indicator while land hides the ship.</summary>
    private const float HiddenAlpha = 0.55f;
    private const float HeightOverShip = 62, GapSeconds = 0.6f;
    private const float BesideBar = 94, BesideLock = 132;

    [Bound] private Label m_name = null!;
    [Bound] private SceneObject m_playerGroup = null!;
    [Bound] private SceneObject? m_hudGroup;
    [Bound] private SceneObject? m_arrow;
    [Bound] private AlphaFader? m_playerGroupAlphaFader;
    [Bound] private AlphaFader? m_hudGroupAlphaFader;
    [Bound] private Healthbar? m_healthbar;

    /// <summary>The sign of a locked target. A target that isn't locked is marked only by the reticle.</summary>
    [Bound] private SceneObject? m_locked;
    [Bound] private SceneObject? m_fleetCommandMarkerPrefab;
    [Bound] private SceneObject? m_fleetCommandMarkers;
    private Boat m_boat = null!;
    private bool m_hasZPriority, m_showDirectionArrow;
    private Vector3 m_place;
    private float m_scale = 1, m_lift, m_liftSpeed, m_heldLift, m_gapSeconds, m_alpha = 1, m_visibility = 1;
    private bool m_isBehindLand;

    public Boat Boat => m_boat;

    public bool IsTarget => m_hasZPriority;

    /// <summary>The distance from the camera to the ship.</summary>
    internal float Distance { get; private set; }

    internal bool IsOverShip => Object.ActiveInScene && m_playerGroup.Active;

    /// <summary>The area that name, health and recent hits would cover without being moved up for other indicators.</summary>
    internal Rect Area
    {
        get
        {
            var bar = m_healthbar?.Object.Rect;
            var width = MathF.Max(bar?.Width ?? 0, m_name.PreferredWidth) * m_scale;
            var hits = (m_healthbar?.HitsArea ?? Vector2.Zero) * m_scale;
            var bottom = (bar?.AnchoredPosition.Y - bar?.Height / 2 ?? 0) * m_scale;
            var marks = m_fleetCommandMarkers is { Children.Count: > 0 } row ? row.Rect.AnchoredPosition.Y + row.Rect.Height / 2 : 0;
            var top = MathF.Max(MathF.Max(m_name.Rect.AnchoredPosition.Y + m_name.Size / 2, marks) * m_scale, hits.Y);
            return new Rect(m_place.X - width / 2, m_place.Y + bottom, width / 2 + MathF.Max(width / 2, hits.X), top - bottom);
        }
    }

    /// <summary>The area that the indicator covers; null while the name isn't shown.</summary>
    public Rect? ShownName => IsOverShip && m_name.Alpha > 0 ? Area with { Min = Area.Min + new Vector2(0, m_lift) } : null;

    /// <summary>Returns how far to move up. A smaller value than before is used only after a moment, so that the indicator doesn't jump while ships rock.</summary>
    internal float DelayLowering(float wanted)
    {
        m_gapSeconds += GameTime.Delta;
        if (wanted > m_heldLift - 8 || m_gapSeconds > GapSeconds)
            (m_heldLift, m_gapSeconds) = (wanted, 0);
        return m_heldLift;
    }

    /// <summary>Moves the indicator up smoothly and shows or hides its name.</summary>
    internal void MoveUp(float height, bool showsName, float seconds)
    {
        m_lift = SmoothDamp.Step(m_lift, height, ref m_liftSpeed, seconds, GameTime.Delta);
        m_playerGroup.Transform.LocalPosition = m_place + new Vector3(0, m_lift, 0);
        m_name.Alpha = Math.Clamp(m_name.Alpha + (showsName ? 1 : -1) * GameTime.Delta / seconds, 0, 1);
        m_visibility = Math.Clamp(m_visibility + (m_isBehindLand && !m_hasZPriority ? -1 : 1) * GameTime.Delta / seconds, HiddenAlpha, 1);
        m_playerGroupAlphaFader?.SetAlpha(m_alpha * m_visibility);
    }

    /// <summary>Checks whether land hides the ship from the camera.</summary>
    internal void CheckVisibility()
    {
        if (Camera.Main is not { } camera)
            return;
        var from = camera.Transform.Position;
        var way = (m_boat.MeshRoot?.Transform ?? m_boat.Transform).ToWorld(new Vector3(0, m_boat.Height / 2, 0)) - from;
        m_isBehindLand = Physics.Raycast(new Ray(from, way), way.Length(), Layers.Terrain) != null;
    }

    public void Init(Boat boat, bool showDirectionArrow)
    {
        (m_boat, m_showDirectionArrow) = (boat, showDirectionArrow);
        m_hudGroup?.Active = false;
    }

    /// <summary>Shows the player's name and guild tag. Both are escaped, since they come from other players.</summary>
    public void SetName(string name, string? guildTag)
    {
        var text = Markup.Escape(name);
        if (!string.IsNullOrEmpty(guildTag) && ZorthOptions.GetBool("controls.show_guild_tags"))
        {
            var (bracket, tag) = (StaticData.GetConfigString("GUILD_BRACKET_COLOUR"), StaticData.GetConfigString("GUILD_TAG_COLOUR"));
            text = $"<size=80%><color=#{bracket}>[<color=#{tag}>{Markup.Escape(guildTag)}</color>]</color></size> {text}";
        }
        m_name.Text = text;
        PlaceNumbers();
    }

    /// <summary>Places the numbers of hits and repairs beside the name and the sign of a locked target.</summary>
    private void PlaceNumbers()
    {
        var aside = MathF.Max(BesideBar, m_name.PreferredWidth / 2 + 14);
        m_healthbar?.KeepNumbersAside(m_locked is { Active: true } ? MathF.Max(aside, BesideLock) : aside, aside);
    }

    protected override void OnStart()
    {
        foreach (var buff in BuffSystem.Instance?.GetPlayerBuffs(m_boat.Player.ID)?.Values.SelectMany(list => list) ?? [])
        {
            if (!string.IsNullOrEmpty(buff.BuffName))
                OnBuff(buff, m_boat, EffectPerksRow.Get(buff.BuffName));
        }
        this.Listen(BuffSystem.OnAdd, OnBuff);
        PlayerIndicators.Instance?.Crowd?.Add(this);
    }

    protected override void OnDestroy()
    {
        PlayerIndicators.Instance?.Crowd?.Remove(this);
    }

    /// <summary>Shows the icon of a buff. By default only harmful ones are shown; the buff's row can change that.</summary>
    private void OnBuff(Buff buff, Boat target, EffectPerksRow row)
    {
        if (target != m_boat || m_fleetCommandMarkers == null || !(row.ShowIndicator ?? !row.IsBuff) || BuffIcon.Create(row, true) is not { } icon)
            return;
        buff.AddIcon(icon);
        icon.PutInto(m_fleetCommandMarkers, false);
    }

    protected override void OnLateUpdate()
    {
        if (Camera.Main is not { } camera || PlayerIndicators.Instance is not { } signs || !m_boat.IsAlive())
            return;
        if (m_boat.HP is { } hp)
            SetHealth(hp, (int)m_boat.Player.HP);
        var hull = m_boat.MeshRoot?.Transform ?? m_boat.Transform;
        var place = hull.Position;
        var ahead = PlayerIndicators.IsAhead(place);
        m_playerGroup.Active = ahead;
        if (ahead)
        {
            Distance = Vector3.Distance(place, camera.Transform.Position);
            m_scale = PlayerIndicators.ScaleAt(Distance) * (m_hasZPriority ? TargetScale : 1);
            m_place = signs.TransformWorldToHUD(hull.ToWorld(new Vector3(0, 1.2f * m_boat.Height, 0))) with { Z = 0 };
            m_place.Y = MathF.Min(m_place.Y, signs.Top - HeightOverShip * m_scale);
            m_playerGroup.Transform.LocalPosition = m_place;
            m_playerGroup.Transform.LocalScale = new Vector3(m_scale, m_scale, 1);
        }
        if (m_hudGroup == null || !m_showDirectionArrow)
            return;
        m_hudGroup.Active = InstanceController.Instance?.CurrentPlayerBoat is { Dead: false } own && !m_boat.Dead
            && signs.PointTo(place, own, m_hudGroup.Transform, (m_arrow ?? m_hudGroup).Transform, 1);
    }

    public void SetHealth(int current, int maximum)
    {
        m_healthbar?.SetValue(Math.Max(current, 0), true);
        m_healthbar?.SetMaxValue(maximum, true);
    }

    public void ShowHealthChange(int amount, bool crit, bool own, bool reflect, bool chargeBackReflect)
    {
        if (m_healthbar == null)
            return;
        if (reflect && m_boat.Player.Team != PlayedMap.PlayerTeam)
            m_healthbar.SuppressChangeOnce();
        m_healthbar.ShowHealthChange(amount, crit, own, reflect, chargeBackReflect);
    }

    public void SetTargeted(bool isTarget, bool isLocked)
    {
        m_locked?.Active = isTarget && isLocked;
        PlaceNumbers();
        if (isTarget && !m_hasZPriority)
            Object.MoveLast();
        m_hasZPriority = isTarget;
    }

    public void ShowFleetCommand(InstanceController.Player source, Emote emote)
    {
        if (m_fleetCommandMarkers == null || m_fleetCommandMarkerPrefab == null || source.Team != PlayedMap.ObservedTeam)
            return;
        var marker = m_fleetCommandMarkers.Children.Select(child => child.Get<FleetCommandMarker>()).FirstOrDefault(m => m != null && m.Source == source && m.Action == emote.action);
        if (marker == null)
        {
            var made = m_fleetCommandMarkerPrefab.Copy(m_fleetCommandMarkers);
            made.Active = true;
            marker = made.Require<FleetCommandMarker>();
        }
        marker.Prepare(source, emote.action);
    }

    public void SetVisibility(bool visible)
    {
        Object.Active = visible;
        if (!visible)
            return;
        StopAllRoutines();
        SetAlpha(1);
    }

    private void SetAlpha(float alpha)
    {
        m_alpha = alpha;
        m_playerGroupAlphaFader?.SetAlpha(alpha * m_visibility);
        if (m_showDirectionArrow)
            m_hudGroupAlphaFader?.SetAlpha(alpha);
    }

    /// <param name="initialDelay">Seconds.</param>
    public void FadeOut(float initialDelay, float fadeTime)
    {
        if (IsOn)
            StartRoutine(Fade(initialDelay, fadeTime));
        else
            SetVisibility(false);
    }

    private IEnumerator Fade(float initialDelay, float fadeTime)
    {
        yield return Wait.Seconds(initialDelay);
        for (var alpha = 1f; alpha > 0;)
        {
            alpha -= GameTime.Delta / fadeTime;
            SetAlpha(alpha);
            yield return null;
        }
        SetVisibility(false);
    }
}
