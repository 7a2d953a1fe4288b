namespace Zorth.Client.Ui;

/// <summary>The sounds that the buttons of a confirmation can make.</summary>
public enum ButtonSfx
{
    SELECT = 0,
    PURCHASE = 1,
}
