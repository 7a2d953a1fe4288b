/*
 * Turns health changes of the player's own ship into a coloured glow that fades out.
 * OnHealthChange adds an entry with a peak opacity, a colour and a lifetime to m_entries;
 * OnLateUpdate ages the entries, paints the images with the strongest one and hides them once the
 * list is empty. Whether the first image is active also tells OnLateUpdate if there is work to do,
 * so a new entry is seen only after ShowImages(true).
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Lights up the edges of the screen when the player's ship is hit or repaired: the greater the change, the stronger.</summary>
public sealed class PlayerDamagedIndicator : Behaviour
{
    private struct Entry
    {
        public float value, time, duration;
        public Colour colour;
    }

    [Bound] private Graphic[] m_images = [];

    // Ranges of changes, as shares of the ship's hit points, and the opacities and seconds that belong to them.
    [Bound] private Vector2 m_damageRange = new(0, 0.25f);
    [Bound] private Vector2 m_damageAlphaRange = new(0.25f, 0.9f);
    [Bound] private Vector2 m_damageAlphaClamp = new(0.2f, 0.9f);
    [Bound] private Vector2 m_damageDuration = new(0.45f, 1.2f);
    [Bound] private Vector2 m_healRange = new(0, 0.25f);
    [Bound] private Vector2 m_healAlphaRange = new(0.2f, 0.6f);
    [Bound] private Vector2 m_healAlphaClamp = new(0.15f, 0.6f);
    [Bound] private Vector2 m_healDuration = new(0.45f, 1);
    [Bound] private Colour m_damageColor = Colour.Parse("#EE3B28");
    [Bound] private Colour m_stormColor = Colour.Parse("#A98BFF");
    [Bound] private Colour m_healColor = Colour.Parse("#5CE6A0");
    [Bound] private float m_exponent = 1;
    private readonly List<Entry> m_entries = [];

    protected override void OnEnable()
    {
        this.Listen(InstanceController.OnHealthChange, OnHealthChange);
        ShowImages(false);
    }

    private void ShowImages(bool show)
    {
        foreach (var image in m_images)
            image.Object.Active = show;
    }

    private void OnHealthChange(InstanceController.HealthChangeParams change)
    {
        if (!change.targetIsSelf)
            return;
        ShowImages(true);
        var most = change.boat.Player.HP;
        // Repairs light up only if they come from another source and the ship still lacks hit
        // points; if its HP is unknown, they don't.
        if (change.amount >= 0 && (change.sourceIsSelf || change.boat.HP is not { } hp || hp >= most))
            return;
        var isHeal = change.amount > 0;
        var (range, alpha, clamp, seconds) = isHeal
            ? (m_healRange, m_healAlphaRange, m_healAlphaClamp, m_healDuration)
            : (m_damageRange, m_damageAlphaRange, m_damageAlphaClamp, m_damageDuration);
        // The position of the change within its range. Damage of 100 to a ship with 1000 hit
        // points gives 0.1 / 0.25 = 0.4, hence an opacity of 0.25 + 0.4 * 0.65 = 0.51. Changes
        // beyond the range exceed 1 and are limited by the clamps.
        var share = (Math.Abs(change.amount) / (float)Math.Max(most, 1) - range.X) / (range.Y - range.X);
        var duration = Math.Clamp(share, seconds.X, seconds.Y);
        var colour = isHeal ? m_healColor : SafeArea.IsStormDamage(change) ? m_stormColor : m_damageColor;
        m_entries.Add(new Entry { value = Math.Clamp(alpha.X + share * (alpha.Y - alpha.X), clamp.X, clamp.Y), time = duration, duration = duration, colour = colour });
    }

    protected override void OnLateUpdate()
    {
        if (m_images.Length == 0 || !m_images[0].Object.Active)
            return;
        var shown = Colour.Clear;
        // Runs backwards, so that RemoveAt doesn't shift entries that are still to be visited.
        for (var i = m_entries.Count - 1; i >= 0; i--)
        {
            var entry = m_entries[i];
            // Entries don't add up: the one that is strongest at this moment sets both colour and
            // opacity.
            var strength = MathF.Pow(entry.time / entry.duration * entry.value, m_exponent);
            if (strength > shown.A)
                shown = entry.colour with { A = strength };
            // The entry is a copy of a struct, so its new time must be written back to the list.
            entry.time -= GameTime.Delta;
            if (entry.time <= 0)
                m_entries.RemoveAt(i);
            else
                m_entries[i] = entry;
        }
        if (m_entries.Count == 0)
        {
            ShowImages(false);
            return;
        }
        foreach (var image in m_images)
            image.Colour = shown;
    }
}
