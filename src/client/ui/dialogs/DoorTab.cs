using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A tab that closes its dialog and opens the one behind a door (<c>click="Switch"</c>). It is hidden if there is no such door.</summary>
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
