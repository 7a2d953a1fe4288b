using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Leads from one page to its neighbour, which takes its place (<c>click="Switch"</c>). Without a neighbour it is hidden.</summary>
public sealed class DoorTab : Behaviour
{
    [Bound] private string m_to = "";

    protected override void OnEnable()
    {
        if (!Doors.Exists(m_to))
            Object.Active = false;
    }

    public void Switch()
    {
        DialogManager.Instance?.PopDialog();
        Doors.Open(m_to);
    }
}
