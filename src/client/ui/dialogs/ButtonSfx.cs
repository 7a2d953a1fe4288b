namespace Zorth.Client.Ui;

/// <summary>What the buttons of a confirmation sound like.</summary>
public enum ButtonSfx
{
    SELECT = 0,
    PURCHASE = 1,
}
