using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Battle.Hud;

/// <summary>The button that leaves the battle. In some battles it first opens a dialog, which can also offer the next battle.</summary>
public sealed class InstanceExitButton : Behaviour
{
    [Bound] private SceneObject m_leaveInstanceDialog = null!;

    public void Tapped()
    {
        if (AsksFirst())
            m_leaveInstanceDialog.Active = true;
        else
            PlayedMap.Exit();
    }

    /// <summary>Whether the button opens the dialog instead of leaving at once.</summary>
    public static bool AsksFirst()
    {
        var rules = PlayedMap.ArenaRules;
        var offersNext = StaticData.GetConfigBoolOrDefault("NEXT_BATTLE_ENABLED", false)
            && Captain.Level >= StaticData.GetConfigUIntOrDefault("NEXT_BATTLE_MINIMUM_LEVEL", 0)
            && !PlayedMap.PlayerIsObserver && PlayedMap.MapData?.Type == MapType.Type.ARENA
            && ArenaController.Instance is not { IsTutorial: true } && rules.MatchType() is not (Match.CUSTOM or Match.EVENT);
        return offersNext || rules.ShipSelect();
    }
}
