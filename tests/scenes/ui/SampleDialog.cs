/*
 * Writes its begin, push, pop, restore and news calls to Told, in the order they come, under the
 * object's name.
 */
using Zorth.Client.Ui;

namespace Zorth.Scenes;

/// <summary>A dialog that writes down what happens to it.</summary>
public sealed class SampleDialog : Dialog
{
    public List<string> Told = [];
    /// <summary>
    /// Must be set before the dialog is enabled, as OnEnable listens just then.
    /// </summary>
    public ZorthEvent? News;

    protected override void OnEnable()
    {
        if (IsBeingRestored)
            Told.Add(Object.Name + " restored");
        if (News != null)
            this.Listen(News, () => Told.Add(Object.Name + " heard"));
    }

    public override void Begin() => Told.Add(Object.Name + " begins");

    public override void Pushed() => Told.Add(Object.Name + " pushed");

    public override void Popped() => Told.Add(Object.Name + " popped");
}
