using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Calendars;

/// <summary>Shows in the harbour's list for how many wins there is still an extra reward today.</summary>
public sealed class DailyBonusController : Behaviour
{
    private DailyBonusTodoEntry? m_todoEntry;

    protected override void OnStart() => this.Listen<DailyBonusState>(OnDailyBonusState);

    private void OnDailyBonusState(DailyBonusState message)
    {
        if (m_todoEntry.IsAlive())
        {
            m_todoEntry.Init(message);
            m_todoEntry.Prepare();
            TodoController.Instance?.ShowNews();
            return;
        }
        m_todoEntry = DailyBonusTodoEntry.Create(message);
        TodoController.Instance?.AddEntry(m_todoEntry);
    }
}
