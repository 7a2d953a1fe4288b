using Zorth.Engine;

namespace Zorth.Client.Meta.Surveys;

/// <summary>An option of a survey's question.</summary>
public sealed class SurveyOption : Behaviour
{
    [Bound] public Label Text = null!;
    [Bound] public Toggle Toggle = null!;
}
