using System.Globalization;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Shows the countdown until the safe circle shrinks.</summary>
public sealed class SafeZoneUI : SingletonBehaviour<SafeZoneUI>
{
    [Bound] private Label m_safeZoneTimer = null!;

    /// <summary>The parent of the number and its text.</summary>
    [Bound] private SceneObject m_root = null!;

    protected override void OnStart() => SetActive(false);

    public SafeZoneUI SetActive(bool show)
    {
        m_root.Active = show;
        return this;
    }

    public SafeZoneUI SetShrinkTime(float seconds)
    {
        m_safeZoneTimer.Text = ((int)MathF.Ceiling(seconds)).ToString(CultureInfo.InvariantCulture);
        return this;
    }
}
