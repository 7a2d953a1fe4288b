/*
 * Gives the table tests a row with plain, nullable, list and struct members, whose initial values
 * show what an unreadable cell leaves untouched.
 */
using System.Numerics;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

/// <summary>A row with a column of each kind.</summary>
public sealed partial class Sample : BaseRow
{
    public int Whole = 3;
    public uint? Signs;
    public float Number;
    public Choice Choice;
    public List<Choice> Choices = [];
    public List<string> Texts = [];
    public Vector2 Point;
    public bool Yes;
    public Colour? Shade;
    public char? Letter;
}
