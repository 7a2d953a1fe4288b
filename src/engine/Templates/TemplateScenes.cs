namespace Zorth.Engine;

/// <summary>Scenes are templates whose root is &lt;scene&gt;; its children become the scene's roots.</summary>
internal static class TemplateScenes
{
    public static IReadOnlyList<SceneObject> Read(string name) => Templates.BuildScene("scenes/" + name);
}
