using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Achievements;

/// <summary>Tells that the player's rating has unlocked a map.</summary>
public sealed class MapUnlockedDialog : Dialog
{
    [Bound] private Picture m_image = null!;
    [Bound] private Image m_minimap = null!;
    [Bound] private TextLocalizer m_mapName = null!;
    [Bound] private TextLocalizer m_footerText = null!;

    /// <summary>Opens a dialog for each map that is unlocked between two ratings. The one that needs the highest rating is opened first, so that it is seen last.</summary>
    public static void Evaluate(int oldInfamy, int newInfamy)
    {
        var opened = StaticData.Maps.Where(row => row is { Type: MapType.Type.ARENA, InArenaRotation: true, MinimumRating: { } need } && need > oldInfamy && need <= newInfamy);
        foreach (var map in opened.OrderByDescending(row => row.MinimumRating))
            Create(map).ShowInTurn();
    }

    public static MapUnlockedDialog Create(MapRow map)
    {
        var dialog = GetInstance<MapUnlockedDialog>(DialogAssets.Require(nameof(MapUnlockedDialog)));
        dialog.m_image.Texture = LoadingScreen.LoadTextureFromStreamingAssets(map.LoadingScreen ?? "loading/Splash");
        dialog.m_minimap.Sprite = SceneAssets.Get<Sprite>(map.FileName + "_Minimap");
        dialog.m_mapName.TextID = map.Name;
        dialog.m_footerText.SetArguments(map.MinimumRating);
        return dialog;
    }

    public void OkClicked() => Close();

    public override void Popped()
    {
        m_image.Texture = null;
        m_minimap.Sprite = null;
    }
}
