using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>The pier on which the crew members stand while the crew's screen is open. The selected one steps forward.</summary>
public sealed class CrewPier : Behaviour
{
    [Bound] private Transform m_front = null!;

    /// <summary>Where the crew members stand, in their order.</summary>
    [Bound] private List<SceneObject> m_places = [];

    private readonly Dictionary<uint, (CrewFigure Figure, Transform Home)> m_figures = [];
    private uint? m_chosen;

    private static SceneObject? TemplateOf(CrewRow row) =>
        BaseItemRow.GetRow<ItemRow>(row.ItemID)?.Prefab is { Length: > 0 } model ? Content.Load<SceneObject>(model) : null;

    /// <summary>Builds the crew members' models in the background, so that they are complete when the screen is opened.</summary>
    public static void BuildAhead()
    {
        var members = CrewUI.Members.ToList();
        Task.Run(() =>
        {
            foreach (var part in members.SelectMany(row => TemplateOf(row)?.GetAllInChildren<ModelRenderer>(true) ?? []))
                part.BuildAhead(Device.HasPicture ? ModelLevel.Near : ModelLevel.Far);
        });
    }

    protected override void OnCreate()
    {
        foreach (var (row, place) in CrewUI.Members.Zip(m_places))
        {
            if (TemplateOf(row) is not { } template)
                continue;
            var member = template.Copy(Object).Require<CrewFigure>();
            member.Transform.LocalAngles = place.Transform.LocalAngles;
            member.StandAt(place.Transform.LocalPosition);
            m_figures[row.ID] = (member, place.Transform);
        }
    }

    protected override void OnEnable() => this.Listen(CrewController.OnTrainingCompleted, Cheer);

    public void Choose(uint id)
    {
        if (m_chosen == id)
            return;
        if (m_chosen is { } last && m_figures.TryGetValue(last, out var before))
            before.Figure.StepTo(before.Home.LocalPosition);
        if (m_figures.TryGetValue(id, out var chosen))
        {
            if (m_chosen == null)
                chosen.Figure.StandAt(m_front.LocalPosition);
            else
                chosen.Figure.StepTo(m_front.LocalPosition);
        }
        m_chosen = id;
    }

    /// <summary>Lets the crew member jump who has just completed a training.</summary>
    private void Cheer()
    {
        if (CrewController.LastTrained is { } id && m_figures.TryGetValue(id, out var trained))
            trained.Figure.Jump();
    }
}
