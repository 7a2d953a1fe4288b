namespace Zorth.Scenes;

/// <summary>Test scenes that are measured have steps, too; none of them is taken here.</summary>
internal static class Assert
{
    public static void True(bool holds, string what)
    {
        if (!holds)
            throw new InvalidOperationException(what);
    }
}
