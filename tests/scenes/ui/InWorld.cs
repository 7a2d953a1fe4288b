/*
 * Loads one prepared world and checks the components in it by comparing positions, in the world
 * and on the screen. Play finds objects by their path, and the local functions measure afresh
 * whenever a check calls them. The steps share one camera and one world: the camera is moved back
 * for the coarse boat and has to be as before when the ball is tried.
 */
using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>What objects in the world can carry: rows of sprites, wheels that turn together, names over ships, things under a place of the screen, and what is coarser from afar.</summary>
public sealed class InWorld : GameScene
{
    private SceneObject m_world = null!;

    protected override void Play()
    {
        m_world = Content.Load<SceneObject>("inWorld")!.CopyDetached("InWorld");
        Engine.Scenes.Add(m_world);
        SceneObject Of(string path) => m_world.Find(path)!;
        var camera = Of("Eye").Require<Camera>();
        float X(string row, int i) => Of(row).Children[i].Transform.LocalPosition.X;
        // The name lies on the canvas and is projected without a camera, the mast with the world's
        // camera. Both end up as points on the screen, which may be less than one unit apart.
        bool IsNamed() => Vector2.Distance(CanvasCameras.ToScreen(Of("Screen/Name").Rect.Position, null), CanvasCameras.ToScreen(Of("Ship/Mast").Transform.Position, camera)) < 1;

        ThenSee("flags stand at a fixed distance", () => X("Flags", 1) == 1.6f && X("Flags", 2) == 3.2f && Of("Flags").Children[0].Transform.LocalPosition.Y == 0.4f);
        // The left edge of sign 0 and the right edge of sign 3 have to be equally far from the
        // middle. Sign 1 stands apart at its own place, so RowWidth leaves it out.
        ThenSee("signs stand side by side round their middle", () => Math.Abs(X("Signs", 0) - SpriteWidth(0) / 2 + RowWidth() / 2) < 0.001f
            && Math.Abs(X("Signs", 3) + SpriteWidth(3) / 2 - RowWidth() / 2) < 0.001f
            && Of("Signs").Children[1].Transform.LocalPosition == new Vector3(0, -2, 0));
        ThenSee("the crate lies under its frame", () =>
            Vector2.Distance(CanvasCameras.ToScreen(Of("Buoy").Transform.Position, camera), CanvasCameras.ToScreen(Of("View/Place").Rect.Position, camera)) < 1);
        ThenSee("the lantern was lit, in another light, and the draft put away", () => Of("Dusk/Lantern").Active && Light.Main!.Above == Colour.Parse("#8A5FB0") && !Of("Draft").Active);
        ThenSee("the ship has its name", IsNamed);
        Then("she sails on", () => Of("Ship").Transform.LocalPosition += new Vector3(2, 0.5f, 0));
        ThenSee("her name goes along", IsNamed);
        Then("a second wheel comes later", () => Of("Later").Active = true);
        // The dot product of two unit quaternions is 1 when they are the same turn, so the wheel
        // that came later has to have caught up with the first.
        ThenSee("it turns like the first", () => Quaternion.Dot(Of("Wheel").Transform.Rotation, Of("Later").Transform.Rotation) > 0.9999f);
        ThenSee("the boat is near enough to be one", () => Of("Boat/Near").Active && !Of("Boat/Far").Active);
        Then("from afar", () => camera.OrthographicSize *= 3, 0.2f);
        ThenSee("a dot will do", () => !Of("Boat/Near").Active && Of("Boat/Far").Active);
        // Level 0 is the fine one. The -1 in the next step ends the forcing, and the camera's size
        // is divided by the same 3 it was multiplied by.
        Then("unless somebody wants it fine", () => m_world.ForceLODInAllChildren(0));
        ThenSee("then it is", () => Of("Boat/Near").Active);
        Then("near again", () =>
        {
            m_world.ForceLODInAllChildren(-1);
            camera.OrthographicSize /= 3;
        });
        ThenSee("a ball is met where it is round, and not at the corners round it", () => IsMet(0.5f) && !IsMet(0.7f));

        // Goes aside by the same amount in x and y, so 0.5 is about 0.71 from the middle and 0.7
        // about 0.99. A round collider with a radius between the two is met by the first and
        // missed by the second; a box of that half width would be met by both.
        bool IsMet(float aside)
        {
            var seen = CanvasCameras.ToScreen(Of("Ball").Transform.Position + new Vector3(aside, aside, 0), camera);
            return Physics.Raycast(camera.ScreenRay(seen)) is { } hit && hit.Collider.Object == Of("Ball");
        }
        float SpriteWidth(int i) => Of("Signs").Children[i].Require<SpriteRenderer>().WorldBounds.Size.X;
        // Three signs with two gaps between them, which make up the 0.6.
        float RowWidth() => SpriteWidth(0) + SpriteWidth(2) + SpriteWidth(3) + 0.6f;
    }

    internal override void Close()
    {
        // The world was put into the scene by hand in Play, so it is taken out by hand too.
        m_world.Destroy();
        base.Close();
    }
}
