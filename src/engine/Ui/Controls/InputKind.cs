namespace Zorth.Engine;

/// <summary>What may be typed.</summary>
public enum InputKind
{
    Text,
    Whole,
    Number,
}
