/*
 * Builds three more ways onto the screen beside the scene's own canvas: a tilted sign standing in
 * the world, a canvas tied to a camera, and a texture that a second camera draws into and a
 * Picture shows. The new canvases, the cameras and the model go straight to Engine.Scenes and are
 * noted in m_others, while the rest hang below a canvas. The steps then tap the button on the
 * sign, to check that a tap finds its way to a turned and scaled canvas.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Canvases before a camera and in the world, an effect between widgets, and a live view on a canvas.</summary>
public sealed class Canvases : TestScene
{
    /// <summary>
    /// What Show adds to Engine.Scenes itself, outside the scene's own Canvas, so that Close can
    /// destroy it.
    /// </summary>
    private readonly List<SceneObject> m_others = [];

    protected override void Show()
    {
        var eye = new SceneObject("Eye");
        eye.AddComponent<Camera>(c => (c.Background, c.FieldOfView) = (Colour.Parse("#2C82BC"), 50));
        eye.Transform.LocalPosition = new Vector3(0, 0, -10);
        Engine.Scenes.Add(eye);
        m_others.Add(eye);

        var sign = new SceneObject("Sign", true);
        sign.AddComponent<Canvas>(c => (c.Camera, c.InWorld) = (eye.Get<Camera>(), true));
        sign.Rect.SizeDelta = new Vector2(700, 400);
        // Brings canvas units down to world size: 700 by 400 becomes 7 by 4.
        sign.Transform.LocalScale = new Vector3(0.01f);
        sign.Transform.LocalAngles = new Vector3(0, 35, 8);
        sign.Transform.LocalPosition = new Vector3(-2, 1, 0);
        Engine.Scenes.Add(sign);
        m_others.Add(sign);
        var panel = Add("ui/panel", sign);
        panel.Rect.Fill();
        var button = Add("ui/button", panel);
        button.GetInChildren<Label>()!.Text = "In the world";
        var clicks = 0;
        button.Require<Button>().Clicked.Add(() => clicks++);

        var covering = new SceneObject("Covering", true);
        // Has the same camera as the sign but leaves InWorld unset, so it belongs to the view and
        // not to a place in the world.
        covering.AddComponent<Canvas>(c => c.Camera = eye.Get<Camera>());
        Engine.Scenes.Add(covering);
        m_others.Add(covering);
        var title = Add("ui/title", covering);
        title.Rect.AnchorMin = title.Rect.AnchorMax = title.Rect.Pivot = new Vector2(1, 1);
        title.Require<Label>().Text = "On the camera's view";

        var view = new SceneObject("View", true);
        var second = new SceneObject("Second eye");
        var target = new RenderTexture(512, 512);
        second.AddComponent<Camera>(c => (c.Background, c.Target) = (Colour.Parse("#133A54"), target));
        second.Transform.LocalPosition = new Vector3(-2, 1, -7);
        Engine.Scenes.Add(second);
        m_others.Add(second);
        // The texture is the link: the second camera's Target and this picture hold the same
        // object.
        view.AddComponent<Picture>().Texture = target;
        view.SetParent(Canvas);
        view.Rect.SizeDelta = new Vector2(500);
        view.Rect.AnchoredPosition = new Vector2(700, -200);

        var ship = new SceneObject("Ship");
        ship.AddComponent<ModelRenderer>().Model = "shooter";
        ship.Transform.LocalPosition = new Vector3(2, -2, 0);
        ship.Transform.LocalScale = new Vector3(2);
        Engine.Scenes.Add(ship);
        m_others.Add(ship);
        second.Transform.LocalPosition = new Vector3(2, 0, -5);
        // From here the ship is 2 lower and 5 ahead, about 22 degrees down, hence the tilt.
        second.Transform.LocalAngles = new Vector3(18, 0, 0);

        // Between two panels: over the first, under the second.
        var back = Add("ui/panel");
        back.Rect.SizeDelta = new Vector2(600, 300);
        back.Rect.AnchoredPosition = new Vector2(-600, -400);
        // Added after back and before front at the same spot, since the order among siblings
        // decides what covers what.
        var sparks = SceneObject.Create("Sparks", Canvas);
        sparks.Rect.AnchoredPosition = new Vector2(-600, -400);
        sparks.AddComponent<Particles>(p => (p.Rate, p.Size, p.Speed, p.Shape, p.StartColour) = (60, new Vector2(60), new Vector2(250), ParticleShape.Ball, Colour.Parse("sun")));
        var front = Add("ui/button");
        front.GetInChildren<Label>()!.Text = "In front";
        front.Rect.AnchoredPosition = new Vector2(-600, -400);

        Then("tap the sign's button", () => Tap(button));
        Then("it was clicked", () => Assert.Equal(1, clicks));
    }

    internal override void Close()
    {
        base.Close();
        foreach (var other in m_others)
            other.Destroy();
    }
}
