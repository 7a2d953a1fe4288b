using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>The pier in the harbour's world where the officers stand while the crew's screen is open. The chosen one steps forward.</summary>
public sealed class CrewPier : Behaviour
{
    [Bound] private Transform m_front = null!;

    /// <summary>In the officers' order.</summary>
    [Bound] private List<SceneObject> m_places = [];

    private readonly Dictionary<uint, (Officer Officer, Transform Home)> m_officers = [];
    private uint? m_chosen;

    private static SceneObject? TemplateOf(CrewRow row) =>
        BaseItemRow.GetRow<ItemRow>(row.ItemID)?.Prefab is { Length: > 0 } model ? Content.Load<SceneObject>(model) : null;

    /// <summary>Who comes to the pier finds the officers with their faces on, not while these are being made.</summary>
    public static void BuildAhead()
    {
        var officers = CrewUI.Officers.ToList();
        Task.Run(() =>
        {
            foreach (var part in officers.SelectMany(row => TemplateOf(row)?.GetAllInChildren<ModelRenderer>(true) ?? []))
                part.BuildAhead(Device.HasPicture ? ModelLevel.Near : ModelLevel.Far);
        });
    }

    protected override void OnCreate()
    {
        foreach (var (row, place) in CrewUI.Officers.Zip(m_places))
        {
            if (TemplateOf(row) is not { } template)
                continue;
            var officer = template.Copy(Object).Require<Officer>();
            officer.Transform.LocalAngles = place.Transform.LocalAngles;
            officer.StandAt(place.Transform.LocalPosition);
            m_officers[row.ID] = (officer, place.Transform);
        }
    }

    protected override void OnEnable() => this.Listen(CrewController.OnTrainingCompleted, Cheer);

    public void Choose(uint id)
    {
        if (m_chosen == id)
            return;
        if (m_chosen is { } last && m_officers.TryGetValue(last, out var before))
            before.Officer.StepTo(before.Home.LocalPosition);
        if (m_officers.TryGetValue(id, out var chosen))
        {
            if (m_chosen == null)
                chosen.Officer.StandAt(m_front.LocalPosition);
            else
                chosen.Officer.StepTo(m_front.LocalPosition);
        }
        m_chosen = id;
    }

    /// <summary>Whoever has learned something jumps.</summary>
    private void Cheer()
    {
        if (CrewController.LastTrained is { } id && m_officers.TryGetValue(id, out var trained))
            trained.Officer.Jump();
    }
}
