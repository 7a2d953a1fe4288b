using Zorth.Engine;

namespace Zorth;

/// <summary>Lets a button in a template open the named door, see <see cref="Doors"/> (<c>click="OpenDoor"</c>). A button whose door doesn't exist is hidden.</summary>
public sealed class Door : Behaviour
{
    [Bound] private string m_to = "";

    public string To => m_to;

    protected override void OnEnable()
    {
        if (!Doors.Exists(m_to))
            Object.Active = false;
    }

    public void OpenDoor() => Doors.Open(m_to);
}
