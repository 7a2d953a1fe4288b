using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The picture of a battle's result that players share: both sides' tables over a softened view of the scene.</summary>
public sealed class ShareResults : Behaviour
{
    [Bound] private Picture m_background = null!;
    [Bound] private SceneObject m_teamResultsPrefab = null!;
    [Bound] private SceneObject m_teamInfoRoot = null!;

    /// <summary>The battle just over; outside of one a made-up result, as a preview.</summary>
    public void PrepareArenaResults()
    {
        Soften(SimpleCamera.Instance?.Camera?.Object.GetOrAdd<GaussianBlur>());
        MakeTables().Prepare(ArenaController.Instance is { } arena ? arena.ArenaResult ?? new ArenaResult() : MakeSample());
        IgnoreNotches();
    }

    public void PrepareBattleInfo(BattleInfo battle)
    {
        Soften(Scenes.FindOne<GaussianBlur>(true));
        MakeTables().Prepare(battle, null);
        IgnoreNotches();
    }

    private void Soften(GaussianBlur? blur)
    {
        if (blur == null)
            return;
        blur.BlurredImage = m_background;
        blur.StartBlurring();
    }

    private ArenaTeamResults MakeTables()
    {
        m_teamInfoRoot.DestroyChildren();
        var made = m_teamResultsPrefab.Copy(m_teamInfoRoot);
        made.Active = true;
        return made.Require<ArenaTeamResults>();
    }

    /// <summary>A picture has no notches, whatever the screen has.</summary>
    private void IgnoreNotches()
    {
        foreach (var inset in m_teamInfoRoot.GetAllInChildren<SafeAreaInset>(true))
            inset.IgnoreDevice();
    }

    private static ArenaResult MakeSample()
    {
        static ArenaResult.Resource Change(ResourceType.Type type, int amount) => new() { id = (uint)type, diff = amount };
        var sample = new ArenaResult
        {
            result = ArenaResult.Result.VICTORY,
            resources = { Change(ResourceType.Type.SC_ITEM, 100000), Change(ResourceType.Type.SC_CREW, 50000), Change(ResourceType.Type.HC, 2), Change(ResourceType.Type.VICTORY_TOKEN, 3) },
            bonus_resources = { Change(ResourceType.Type.SC_ITEM, 50000), Change(ResourceType.Type.SC_CREW, 25000), Change(ResourceType.Type.HC, 1) },
        };
        // The tables find the own side by its number.
        for (var team = 0u; team < PlayedMap.PlayerTeam; team++)
            sample.teams.Add(new ArenaResult.Team());
        sample.teams.Add(new ArenaResult.Team { players = { new ArenaResult.Player { user_id = PlayedMap.PlayerID, health = 1, old_infamy = 100, new_infamy = 120 } } });
        return sample;
    }
}
