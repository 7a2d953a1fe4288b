using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Links;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Results;

/// <summary>Makes the picture of a battle's results that players share: both teams' tables in front of the blurred scene.</summary>
public sealed class ShareResults : Behaviour
{
    private const string DateLastShared = "DateLastShared";

    [Bound] private Camera m_screenShotCamera = null!;
    [Bound] private Picture m_background = null!;
    [Bound] private SceneObject m_teamResultsPrefab = null!;
    [Bound] private SceneObject m_teamInfoRoot = null!;
    private GaussianBlur? m_blur;

    /// <summary>Takes the picture and opens a dialog to share it, with a link to the battle's recording.</summary>
    /// <param name="battle">A past battle; null for the one just over.</param>
    public static void Share(BattleInfo? battle)
    {
        var made = Content.Load<SceneObject>(nameof(ShareResults))!.Copy();
        made.Active = true;
        var picture = made.Require<ShareResults>();
        if (battle == null)
            picture.PrepareArenaResults();
        else
            picture.PrepareBattleInfo(battle);
        // On the picture's own object, so that the routine goes on if the dialog closes.
        var text = ReplayLink.MakeMessage(battle?.tag ?? ArenaController.Instance?.BattleTag, PlayerName.Tag);
        picture.StartRoutine(SocialController.ShareScreenCaptureAndText(picture.m_screenShotCamera, "Gullwake", text, () => made.Destroy()));
        Preferences.Set(DateLastShared, GameTime.LocalNow.LocalDateTime.ToBinary().ToString(CultureInfo.InvariantCulture));
        Preferences.Save();
    }

    /// <summary>Fills in the battle just over. Outside of a battle, an example as a preview.</summary>
    public void PrepareArenaResults()
    {
        BlurScene();
        MakeTables().Prepare(ArenaController.Instance is { } arena ? arena.ArenaResult ?? new ArenaResult() : MakeSample());
        IgnoreNotches();
    }

    public void PrepareBattleInfo(BattleInfo battle)
    {
        BlurScene();
        MakeTables().Prepare(battle, null);
        IgnoreNotches();
    }

    /// <summary>Blurs the scene. Needs a component of its own, since an existing one may hold the background of another screen.</summary>
    private void BlurScene()
    {
        if ((SimpleCamera.Instance?.Camera ?? Camera.Main) is not { } eye)
            return;
        m_blur = eye.Object.AddComponent<GaussianBlur>();
        m_blur.BlurredImage = m_background;
        m_blur.StartBlurring();
    }

    protected override void OnDestroy()
    {
        if (m_blur.IsAlive())
            m_blur.Destroy();
    }

    private ArenaTeamResults MakeTables()
    {
        m_teamInfoRoot.DestroyChildren();
        var made = m_teamResultsPrefab.Copy(m_teamInfoRoot);
        made.Active = true;
        return made.Require<ArenaTeamResults>();
    }

    /// <summary>Removes the margins for the notches of a phone's screen, which the picture doesn't have.</summary>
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
        // The player's team must have the right index.
        for (var team = 0u; team < PlayedMap.PlayerTeam; team++)
            sample.teams.Add(new ArenaResult.Team());
        sample.teams.Add(new ArenaResult.Team { players = { new ArenaResult.Player { user_id = PlayedMap.PlayerID, health = 1, old_infamy = 100, new_infamy = 120 } } });
        return sample;
    }
}
