using System.Collections;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Items;

/// <summary>Presents a reward: it flies from the place where it was shown to the middle of the screen, and a resource from there to its counter.</summary>
public sealed class RewardDialog : MomentDialog
{
    private const float FlightSeconds = 0.6f;

    /// <summary>How high above the straight line it flies.</summary>
    private const float Arc = 260;

    [Bound] private RewardLabel m_reward = null!;
    [Bound] private AnimatePosition m_rewardRoot = null!;
    [Bound] private SceneObject m_burst = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Label m_amount = null!;
    [Bound] private SceneObject m_info = null!;
    private Proto.Resource? m_resource;
    private Vector3 m_from;
    private float m_fromSize;

    /// <param name="shown">The object that has shown the reward until now, from which it flies.</param>
    public static RewardDialog Create(SceneObject shown, Reward reward)
    {
        var dialog = GetInstance<RewardDialog>(DialogAssets.Require(nameof(RewardDialog)));
        (dialog.m_from, dialog.m_fromSize) = (shown.Transform.ToWorld(new Vector3(shown.Rect.Rect.Centre, 0)), Math.Min(shown.Rect.Width, shown.Rect.Height));
        dialog.m_resource = reward.item_idSpecified ? null : reward.resource;
        dialog.m_reward.Prepare(reward);
        dialog.m_name.SetTextAndArguments(dialog.m_resource is { } resource
            ? StaticData.Resources.Single(row => row.ResourceID == resource.type).ResourceName : BaseItemRow.GetRow<BaseItemRow>(reward.item_id)?.Name);
        dialog.m_amount.Text = dialog.m_resource is { } some ? "+" + StringUtils.ToStringWithThousandSeparators((ulong)some.amount) : "";
        return dialog;
    }

    protected override IEnumerator Play()
    {
        // Clicks on the reward must reach the dialog, which they hurry or close.
        m_reward.Require<ControlGroup>().TakesPointers = false;
        m_burst.Active = m_name.Object.Active = m_amount.Object.Active = m_info.Active = false;
        var rect = m_rewardRoot.Object.Rect;
        var lifted = rect.Object.Parent!.Rect;
        var start = lifted.ToLocal(m_from);
        m_rewardRoot.Prepare(start.X, start.Y, 0, 0);
        var size = m_fromSize / Math.Max(rect.Width, 1);
        for (var t = 0f; t < 1; t += ScaledDelta / FlightSeconds)
        {
            // Slower towards the end.
            var way = 1 - (1 - t) * (1 - t);
            m_rewardRoot.AnimationParameter = way;
            lifted.AnchoredPosition = new Vector2(0, Arc * 4 * way * (1 - way));
            var scale = size + (1 - size) * way;
            rect.LocalScale = new Vector3(scale, scale, 1);
            yield return null;
        }
        (m_rewardRoot.AnimationParameter, lifted.AnchoredPosition, rect.LocalScale) = (1, Vector2.Zero, Vector3.One);
        m_burst.Active = true;
        yield return new WaitForSecondsResultsScreen(0.15f);
        m_amount.Object.Active = m_resource != null;
        Pulse(m_amount.Transform, 2);
        yield return new WaitForSecondsResultsScreen(0.2f);
        m_name.Object.Active = true;
        yield return new WaitForSecondsResultsScreen(0.2f);
    }

    protected override void Finish()
    {
        base.Finish();
        m_info.Active = m_resource != null || m_reward.CanExplain;
    }

    /// <summary>Opens the information dialog of the thing or the resource.</summary>
    public void InfoClicked()
    {
        if (m_resource is { } resource)
            Doors.Open("resource", resource.type);
        else
            m_reward.Explain();
    }

    /// <summary>Hurries the animation less than other dialogs do, so that the flight can still be seen.</summary>
    protected override void Hurry() => WaitForSecondsResultsScreen.timeScale = 5;

    protected override void Leave()
    {
        if (m_resource is { } resource)
            EffectController.Instance?.Spawn(resource.type, m_reward.Point, resource.amount);
        base.Leave();
    }
}
