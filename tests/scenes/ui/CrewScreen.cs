/*
 * Plays through the crew screen in front of the loaded world: choosing officers, training one,
 * hurrying it, buying four levels at once, and an officer who is no longer offered. Play tells
 * CrewController the levels before it adds the screen, and the later checks count from these. The
 * world is kept in m_world, which IsReady asks and Close destroys.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Crews;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>The crew on the pier: officers of all kinds of state to choose, train, hurry and train quickly.</summary>
public sealed class CrewScreen : GameScene
{
    /// <summary>
    /// Officers have the ids 20 to 27, and the number in a button's name is such an id.
    /// </summary>
    private const uint Gunner = 20, Engineer = 22, Carpenter = 23, Medic = 25, Purser = 27;
    private MapWorld m_world = null!;

    internal override bool IsReady => m_world.IsReady;

    /// <summary>
    /// The medic's row is shared data, so its flag has to be put back or later scenes would miss an
    /// officer too.
    /// </summary>
    internal override void Close()
    {
        CrewRow.Get(Medic).Obsolete = false;
        m_world.Object.DestroyNow();
        base.Close();
    }

    protected override void Play()
    {
        m_world = Content.Load<SceneObject>("World")!.CopyDetached().Require<MapWorld>();
        Engine.Scenes.Add(m_world.Object);
        var crew = SceneObject.Create("Crew").AddComponent<CrewController>();
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 5000);
        (Captain.Level, Captain.XP) = (16, 9870);
        Account.Current.IsMapShown = true;
        var message = new Crew();
        // The gunner gets 10 and the purser 1; the others get 27 less their id. So the engineer
        // (22) starts at 5 and the carpenter (23) at 4.
        for (var id = Gunner; id <= Purser; id++)
            message.members.Add(new CrewMember { id = id, level = id == Gunner ? 10 : id == Purser ? 1 : Purser - id });
        crew.Receive(message);
        Add("Crew").Active = true;
        // The screen was added last and would lie over the dialogs; this is needed again whenever
        // it is rebuilt.
        Dialogs.Parent!.MoveLast();

        Then("the best", () => { }, 0.5f);
        ThenSee("nobody loses their face in a small window", () => m_world.Object.GetAllInChildren<CrewFigure>() is { Count: > 0 } crew
            && crew.TrueForAll(figure => figure.Object.GetAllInChildren<ModelRenderer>(true).TrueForAll(part => part.Forced is 0 or 1)));
        // The screen opens on the gunner, whose level 10 leaves no next value to show after an
        // arrow.
        ThenSee("who can't learn more isn't promised more", () => !Find<Label>("Crew/Officer/Text/Total").Text.Contains('›'));
        ThenTap("Crew/Officers/Grid/CrewButton (22)", 0.6f);
        ThenSee("the next level adds to what there is", () => Find<Label>("Crew/Officer/Text/Total").Text.Contains('›'));
        ThenTap("Crew/Officer/Train", 0.6f);
        ThenSee("the engineer learns", () => CrewController.IsTraining(Engineer) && CrewController.TrainingTimeRemaining() > 100);
        ThenTap("Crew/Officers/Grid/CrewButton (23)", 0.6f);
        ThenTap("Crew/Officer/Train", 0.6f);
        // While the engineer learns, a second training doesn't begin, and the offer to hurry the
        // first comes up instead.
        ThenSee("one at a time", () => Manager.TopMostDialog is TalentHurryDialog && !CrewController.IsTraining(Carpenter));
        ThenTap("TalentHurryDialog/Ok", 1);
        // Hurrying takes the engineer from 5 to 6.
        ThenSee("finished at once", () => !Manager.IsShowingDialog() && !CrewController.IsTraining() && CrewController.GetLevel(Engineer) == 6);
        ThenTap("Crew/Officer/Quick", 0.6f);
        ThenTap("Crew/Quick/Choices/Four", 0.6f);
        ThenTap("Crew/Quick/Buy", 0.6f);
        // The carpenter wasn't trained before, so it is 4 + 4.
        ThenSee("four levels at once", () => CrewController.GetLevel(Carpenter) == 8);
        ThenTap("Crew/Officers/Grid/CrewButton (27)", 0.6f);
        ThenSee("the purser waits for the captain", () => Find("Crew/Officer/Facts/Locked").Active && !Find<ControlGroup>("Crew/Officer/Train").Interactable);
        Then("the medic retires", () =>
        {
            // The flag is set before the screen is built anew, so that its grid leaves the medic
            // out: eight officers less one.
            CrewRow.Get(Medic).Obsolete = true;
            Find("Crew").DestroyNow();
            Add("Crew").Active = true;
            Dialogs.Parent!.MoveLast();
        }, 0.6f);
        ThenSee("seven are left", () => Find("Crew/Officers/Grid").GetAllInChildren<CrewButton>().Count == 7);
    }
}
