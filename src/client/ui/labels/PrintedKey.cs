using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A label that names a key. A single letter means the key's place on an American keyboard; the label shows what the player's own keyboard has there.</summary>
public sealed class PrintedKey : Behaviour
{
    private Label m_label = null!;
    private Key m_key;

    protected override void OnCreate()
    {
        m_label = Require<Label>();
        m_key = m_label.Text is [>= 'A' and <= 'Z' and var letter] ? Key.A + (letter - 'A') : Key.None;
    }

    protected override void OnUpdate()
    {
        if (m_key != Key.None)
            m_label.Text = KeyNames.Of(m_key);
    }
}
