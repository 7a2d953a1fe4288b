using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Escape closes one thing a press: the top dialog, or else the screen.</summary>
public static class BackKey
{
    private static readonly List<Func<bool>> s_blocks = [];

    /// <summary>Adds a reason for the key to do nothing, such as a purchase under way.</summary>
    public static void BlockWhile(Func<bool> holds) => s_blocks.Add(holds);

    public static bool IsBlocked => s_blocks.Exists(holds => holds());

    /// <summary>True once a press, unless something blocks the key.</summary>
    internal static bool Use() => Input.WasPressed(Key.Escape) && !IsBlocked && Input.UseKey(Key.Escape);
}
