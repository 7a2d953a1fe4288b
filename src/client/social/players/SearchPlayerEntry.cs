using Zorth.Engine;

namespace Zorth.Client.Social.Players;

/// <summary>A row with a player's name. A click opens the player's profile.</summary>
public sealed class SearchPlayerEntry : Behaviour
{
    [Bound] private Label m_name = null!;
    private uint m_id;

    public void Prepare(string name, uint id) => (m_name.Text, m_id) = (name, id);

    public void OnClick() => People.Show(m_id);
}
