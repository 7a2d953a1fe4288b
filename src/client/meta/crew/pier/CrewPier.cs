using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>The pier in the harbour's world where the crew members stand while the crew's screen is open. The chosen one steps forward.</summary>
public sealed class CrewPier : Behaviour
{
    [Bound] private Transform m_front = null!;

    /// <summary>In the crew members' order.</summary>
    [Bound] private List<SceneObject> m_places = [];

    private readonly Dictionary<uint, (CrewFigure Figure, Transform Home)> m_figures = [];
    private uint? m_chosen;

    private static SceneObject? TemplateOf(CrewRow row) =>
        BaseItemRow.GetRow<ItemRow>(row.ItemID)?.Prefab is { Length: > 0 } model ? Content.Load<SceneObject>(model) : null;

    /// <summary>Who comes to the pier finds the crew members with their faces on, not while these are being made.</summary>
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

    /// <summary>Whoever has learned something jumps.</summary>
    private void Cheer()
    {
        if (CrewController.LastTrained is { } id && m_figures.TryGetValue(id, out var trained))
            trained.Figure.Jump();
    }
}
