using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Base class of the lines that report events of the battle. A line fades after some seconds and is destroyed.</summary>
public abstract class HUDMessage : Behaviour
{
    public static Colour PlayerColor => ZorthColors.yellow;
    public static Colour FriendColor => ZorthColors.friendly;
    public static Colour EnemyColor => ZorthColors.enemy;

    [Bound] private AlphaFader m_alphaFader = null!;
    private float m_time = 3.5f;

    protected override void OnUpdate()
    {
        m_alphaFader.SetAlpha(Math.Clamp(m_time, 0, 1));
        m_time -= GameTime.Delta;
        if (m_time <= 0)
            Object.Destroy();
    }

    /// <summary>Adds a new line at the top of a list.</summary>
    public static T Add<T>(SceneObject template, SceneObject feed) where T : HUDMessage
    {
        var made = template.Copy(feed);
        made.Active = true;
        made.MoveFirst();
        return made.Require<T>();
    }
}
