using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Gives commands to the team with the keys from F1 on, also if the player has hidden the button of the command wheel.</summary>
public sealed class FleetCommandKeys : Behaviour
{
    private const int Keys = 6;

    [Bound] private FleetCommandSelection m_calls = null!;

    protected override void OnUpdate()
    {
        for (var i = 0; i < Keys; i++)
        {
            if (Input.WasPressed(Key.F1 + i) && Pointers.TakesKeys(Object))
                m_calls.GiveCommand(i);
        }
    }
}
