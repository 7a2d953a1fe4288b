/*
 * Checks the animator, which runs a state machine read from XML, and the damping functions. Bools
 * and triggers set by a test choose the transitions, and the loop's steps move the clips on, which
 * write to the ControlGroup beside the animator and call methods of the Screen. One parsed machine
 * serves both animator tests, so what an animator currently plays has to live in the animator and
 * not in the machine.
 */
using System.Xml.Linq;

namespace Zorth.Engine.Tests;

public sealed class AnimatorTests : IDisposable
{
    /// <summary>
    /// At a tenth of a second per frame, Step(5) is half a second.
    /// </summary>
    private readonly HeadlessLoop m_loop = new() { FrameSeconds = 0.1f };

    private sealed class Screen : Behaviour
    {
        public int Closed;

        /// <summary>
        /// Called by its name from the machine's "Out" state, so renaming it here means changing
        /// the XML too.
        /// </summary>
        private void OnClosed() => Closed++;
    }

    public void Dispose() => m_loop.Dispose();

    /// <summary>
    /// Keys are written time:value, so "0:0 1:1 linear" raises the opacity from 0 to 1 within a
    /// second. A condition with "not" waits for the bool to be false, and atEnd lets the clip
    /// finish first.
    /// </summary>
    private static readonly AnimationMachine s_machine = AnimationMachine.Parse(XElement.Parse("""
        <machine first="Away">
          <bool name="show"/>
          <trigger name="hit"/>
          <state name="Away"><to state="In" when="show"/><set opacity="0"/></state>
          <state name="In">
            <to state="Out" when="not show"/><to state="Hit" when="hit"/>
            <set opacity="0:0 1:1 linear"/>
          </state>
          <state name="Hit"><to state="In"/><set scale="0:2,2 0.5:1,1"/></state>
          <state name="Out"><call at="0.3" method="OnClosed"/><to state="Away" atEnd="true"/></state>
        </machine>
        """));

    [Fact]
    public void StatesPlayTheirClipsAndCallOnce()
    {
        var o = SceneObject.Create("Popup", null, true);
        var screen = o.AddComponent<Screen>();
        var group = o.AddComponent<ControlGroup>();
        // The machine is handed over while the component is being added, so "Away" already applies
        // and the opacity is 0 before any step.
        var animator = o.AddComponent<Animator>(a => a.Machine = s_machine);
        Assert.Equal(0, group.Opacity);

        animator.SetBool("show", true);
        m_loop.Step();
        Assert.Equal("In", animator.State);
        m_loop.Step(5);
        // Five frames into a clip of one second: the frame that entered the state didn't move the
        // clip on.
        Assert.Equal(0.5f, group.Opacity, 0.01f);

        animator.SetTrigger("hit");
        m_loop.Step();
        Assert.Equal("Hit", animator.State);
        m_loop.Run(0.8);
        Assert.Equal("In", animator.State);

        animator.SetBool("show", false);
        m_loop.Run(2);
        // Two seconds go past the call at 0.3 and on to "Away"; the count of 1 shows that later
        // frames of "Out" didn't repeat it.
        Assert.Equal(("Away", 1), (animator.State, screen.Closed));
    }

    [Fact]
    public void HidingPutsBackAndWhatIsSetMeanwhileCounts()
    {
        var o = SceneObject.Create("Popup", null, true);
        var group = o.AddComponent<ControlGroup>();
        var animator = o.AddComponent<Animator>(a => a.Machine = s_machine);
        animator.SetBool("show", true);
        m_loop.Step(5);
        o.Active = false;
        // Hidden halfway through the fade, the group gets back the opacity it had without the
        // animator, not the value of the moment.
        Assert.Equal(1, group.Opacity);
        o.Active = true;
        // Hiding also forgets the bool: had "show" stayed true, the state would be "In" at once,
        // as it is below, where the bool is set while hidden.
        Assert.Equal("Away", animator.State);
        o.Active = false;
        animator.SetBool("show", true);
        o.Active = true;
        Assert.Equal("In", animator.State);
    }

    [Fact]
    public void SmoothDampingArrivesWithoutSwingingOver()
    {
        float at = 0, speed = 0, last = 0;
        for (var i = 0; i < 200; i++)
        {
            // The speed is carried from step to step by reference; starting each step from zero
            // would change the curve.
            at = SmoothDamp.Step(at, 10, ref speed, 0.3f, 1 / 60f);
            // The value may neither fall back nor pass 10. The 200 steps make about 3.3 seconds,
            // eleven times the smoothing time, enough to arrive.
            Assert.InRange(at, last, 10);
            last = at;
        }
        Assert.Equal(10, at, 0.01f);
        float angle = 350, turn = 0;
        angle = SmoothDamp.StepAngle(angle, 10, ref turn, 0.3f, 0.05f);
        // From 350 to 10 the short way is 20 degrees up through 360, not 340 down, so the angle
        // has to grow.
        Assert.True(angle > 350);
    }
}
