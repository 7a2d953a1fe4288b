using Zorth.Client.Accounts;
using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Quests;

/// <summary>A badge with the number of quests on the board that are new or can be claimed.</summary>
public sealed class QuestsCountBubble : CountBubble
{
    protected override void OnCreate()
    {
        base.OnCreate();
        Refresh();
    }

    protected internal override void RegisterListeners()
    {
        UnregisterListeners();
        QuestsController.OnChanged.AddListener(Refresh);
        QuestsController.OnQuestChanged.AddListener(Refresh);
    }

    protected internal override void UnregisterListeners()
    {
        QuestsController.OnChanged.RemoveListener(Refresh);
        QuestsController.OnQuestChanged.RemoveListener(Refresh);
    }

    private void Refresh(Proto.Quest quest) => Refresh();

    private void Refresh() => Count = QuestsController.CountNewOrClaimable();
}
