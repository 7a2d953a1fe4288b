/*
 * Plays a scene of training a crew. It fills every resource, hands a CrewController eight members
 * and then queues taps and checks. One officer starts training, a second is refused behind a
 * dialog, and that dialog's Ok finishes the first at once. Each step relies on what the one before
 * it left.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>The crew: officers to choose, train and hurry.</summary>
public sealed class Officers : GameScene
{
    protected override void Play()
    {
        var crew = SceneObject.Create("Crew").AddComponent<CrewController>();
        foreach (var type in Enum.GetValues<ResourceType.Type>().Distinct())
            ZorthResources.Set(type, 5000);
        (Captain.Level, Captain.XP) = (20, 90000);
        var message = new Crew();
        // Id 20 gets level 10, the others 27 - id: 22 starts at 5 and 27 at 0. So level 6 in the
        // last check means exactly one level gained.
        for (var id = 20u; id < 28; id++)
            message.members.Add(new CrewMember { id = id, level = id == 20 ? 10 : 27 - id });
        crew.Receive(message);
        Add("Crew").Active = true;

        Then("the crew", () => { }, 0.5f);
        ThenTap("Crew/Officers/Grid/CrewButton (22)", 0.5f);
        ThenTap("Crew/Officer/Train", 0.5f);
        ThenSee("the engineer learns", () => CrewController.IsTraining(22) && CrewController.TrainingTimeRemaining() > 100);
        ThenTap("Crew/Officers/Grid/CrewButton (23)", 0.5f);
        ThenTap("Crew/Officer/Train", 0.5f);
        ThenSee("one at a time", () => Manager.IsShowingDialog() && !CrewController.IsTraining(23));
        ThenTap("ConfirmationDialog/Foot/Ok", 1);
        ThenSee("finished at once", () => !CrewController.IsTraining() && CrewController.GetLevel(22) == 6);
        Then("back to nobody", CrewController.Clear);
    }
}
