using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>Lists which players sank which.</summary>
public sealed class KillMessages : Behaviour
{
    private const float IconSize = 56;

    [Bound] private SceneObject m_killMessagePrefab = null!;

    protected override void OnStart()
    {
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        PaintIcons();
    }

    /// <summary>Renders the pictures of all weapons in advance, since that takes a moment and a line is shown only for seconds.</summary>
    private void PaintIcons()
    {
        var size = new Vector2(IconSize * (GetInParents<Canvas>()?.PixelsPerUnit ?? 1));
        foreach (var icon in StaticData.Items.Data.Where(row => row.Type == Data.ItemType.Type.SKILL).Select(row => row.Icon).Distinct())
            SceneAssets.Get<Sprite>(icon)?.PictureFor(size);
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player killed, InstanceController.Player? killer, uint? weapon)
    {
        if (reason == InstanceController.DeathReason.KILLED && killer != null && ZorthOptions.GetBool("controls.show_kill_messages"))
            HUDMessage.Add<KillMessage>(m_killMessagePrefab, Object).Init(killed, killer, weapon);
    }
}
