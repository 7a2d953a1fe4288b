namespace Zorth.Engine;

/// <summary>Which characters can be typed.</summary>
public enum InputKind
{
    Text,
    Whole,
    Number,
}
