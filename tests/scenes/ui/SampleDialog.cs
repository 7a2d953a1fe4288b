using Zorth.UI;

namespace Zorth.Scenes;

/// <summary>A dialog that writes down what happens to it.</summary>
public sealed class SampleDialog : Dialog
{
    public List<string> Told = [];

    protected override void OnEnable()
    {
        if (IsBeingRestored)
            Told.Add(Object.Name + " restored");
    }

    public override void Pushed() => Told.Add(Object.Name + " pushed");

    public override void Popped() => Told.Add(Object.Name + " popped");
}
