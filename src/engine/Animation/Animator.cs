/*
 * Plays the states of an AnimationMachine by writing curve values to the properties that their
 * tracks name. OnEnable, or a new machine, goes through Begin into the first state. After that
 * StepAll drives each enabled animator through Step, which advances the time, shows the values,
 * runs the calls that were passed, then tries transitions and finally wraps a looping time. Enter
 * is the only way into a state and resets the clocks that these steps share. RestoreValues undoes
 * it all when the object is hidden or the machine is replaced.
 */
using System.Numerics;
using System.Reflection;

namespace Zorth.Engine;

/// <summary>
/// Plays an <see cref="AnimationMachine"/> on its object and the objects below it. When the object is hidden, state, parameters and animated values
/// are reset. Parameters that are set while it is hidden count when it is shown.
/// </summary>
public sealed class Animator : Behaviour
{
    private static readonly List<Animator> s_all = [];
    /// <summary>
    /// A copy of the list above for the duration of StepAll, kept as a field so that no new list is
    /// needed in each frame.
    /// </summary>
    private static readonly List<Animator> s_stepping = [];

    [Bound] private AnimationMachine? m_machine;
    [Bound] private float m_speed = 1;
    [Bound] private bool m_realTime = true;

    private readonly Dictionary<string, float> m_parameters = [];
    /// <summary>
    /// Found values by path and property. A null entry records a failed search, so the warning
    /// comes once and not in each frame.
    /// </summary>
    private readonly Dictionary<(string, string), AnimatedValue?> m_values = [];
    private readonly Dictionary<(string, string), Vector4> m_fadeFrom = [];
    private AnimationMachine.State? m_state;
    /// <summary>
    /// Calls up to and including m_calledTo have been run; -1 means none, so that a call at time 0
    /// still counts. m_fade runs from 0 to m_fadeLength, in seconds.
    /// </summary>
    private float m_time, m_calledTo, m_fade, m_fadeLength;

    public AnimationMachine? Machine
    {
        get => m_machine;
        set
        {
            if (m_machine == value)
                return;
            RestoreValues();
            m_machine = value;
            if (OnEnableCalled)
                Begin();
        }
    }

    /// <summary>The playing speed: 1 is normal, 0 pauses.</summary>
    public float Speed { get => m_speed; set => m_speed = value; }

    /// <summary>Whether it ignores the game's time scale.</summary>
    public bool RealTime { get => m_realTime; set => m_realTime = value; }

    /// <summary>The name of the current state; empty while the object is hidden.</summary>
    public string State => m_state?.Name ?? "";

    /// <summary>How far the current state has been played: 1 is its end, 1.5 the middle of the second round.</summary>
    public float Progress => m_state is { Length: > 0 } ? m_time / m_state.Length : m_state == null ? 0 : 1;

    /// <summary>Raised with the name of a state when it begins.</summary>
    public event Action<string>? Entered;

    /// <summary>Raised with the name of a state when another one takes its place.</summary>
    public event Action<string>? Left;

    public bool IsIn(string state) => State == state;

    public void SetBool(string name, bool value) => Set(name, value ? 1 : 0);

    public void SetFloat(string name, float value) => Set(name, value);

    /// <summary>Sets a trigger, which stays set until a transition uses it.</summary>
    public void SetTrigger(string name) => Set(name, 1);

    public bool GetBool(string name) => GetFloat(name) != 0;

    /// <summary>
    /// A value that was set wins over the machine's default; without either it is 0, which GetBool
    /// reads as false.
    /// </summary>
    public float GetFloat(string name) => m_parameters.TryGetValue(name, out var value) ? value : m_machine?.Defaults.GetValueOrDefault(name) ?? 0;

    private void Set(string name, float value)
    {
        if (m_machine != null && !m_machine.Parameters.ContainsKey(name))
            Log.Warning($"{this} has no parameter \"{name}\"");
        m_parameters[name] = value;
    }

    /// <summary>Changes to a state at once, without a transition, and plays it from the given share of its length on.</summary>
    public void Play(string state, float progress = 0)
    {
        if (m_machine?.States.TryGetValue(state, out var found) != true)
        {
            Log.Warning($"{this} has no state \"{state}\"");
            return;
        }
        Enter(found!, 0);
        m_time = progress * found!.Length;
        // Calls before the starting point are skipped: at 0.25 of a state of length 2, those up to
        // 0.5 don't run. From the start, -1 lets a call at 0 run in the next step.
        m_calledTo = m_time > 0 ? m_time : -1;
        Show();
    }

    protected internal override void OnEnable()
    {
        s_all.Add(this);
        Begin();
    }

    protected internal override void OnDisable()
    {
        s_all.Remove(this);
        RestoreValues();
        // Cleared on hiding and not on showing, so that what is set in between survives until
        // Begin. A change of machine keeps the parameters.
        m_parameters.Clear();
    }

    private void Begin()
    {
        if (m_machine == null || !m_machine.States.TryGetValue(m_machine.First, out var first))
            return;
        Enter(first, 0);
        // Parameters may have been set while the object was hidden: run their transitions before the first frame.
        RunTransitions();
        Show();
    }

    private void RestoreValues()
    {
        m_state = null;
        m_time = m_fade = m_fadeLength = 0;
        // Must come before the clearing below, because First is stored only in these entries.
        foreach (var value in m_values.Values)
            value?.Set(value.First);
        m_values.Clear();
        m_fadeFrom.Clear();
    }

    private AnimatedValue? ValueOf(AnimationMachine.Track track)
    {
        if (m_values.TryGetValue((track.Path, track.What), out var known))
            return known;
        var found = AnimatedValue.Find(Object, track.Path, track.What);
        if (found == null)
            Log.Warning($"{this}: there is no \"{track.What}\" at \"{track.Path}\"");
        return m_values[(track.Path, track.What)] = found;
    }

    private void Enter(AnimationMachine.State state, float fade)
    {
        if (m_state != null)
            Raise(Left, m_state.Name);
        m_fadeFrom.Clear();
        foreach (var track in state.Tracks)
        {
            // Takes the values as they are shown now, even in the middle of another fade, so that
            // the new fade starts without a jump.
            if (fade > 0 && ValueOf(track) is { } value)
                m_fadeFrom[(track.Path, track.What)] = value.Get();
        }
        (m_state, m_time, m_calledTo, m_fade, m_fadeLength) = (state, 0, -1, 0, fade);
        Raise(Entered, state.Name);
    }

    private void Raise(Action<string>? listeners, string state)
    {
        try { listeners?.Invoke(state); }
        catch (Exception e) { Log.Exception(e, this); }
    }

    private bool IsMet(AnimationMachine.Condition condition)
    {
        var value = GetFloat(condition.Parameter);
        return condition.Test switch
        {
            '<' => value < condition.Value,
            '>' => value > condition.Value,
            '!' => value == 0,
            _ => value != 0,
        };
    }

    private bool TryTransition(List<AnimationMachine.Transition> ways)
    {
        foreach (var way in ways)
        {
            // A way from anywhere into the current state counts only if it has a trigger.
            // Otherwise a condition that stays true would restart the state in each step.
            if (way.AtEnd && m_time < m_state!.Length || way.To == m_state!.Name && ways == m_machine!.FromAnywhere
                && way.Conditions.All(c => m_machine.Parameters[c.Parameter] != AnimationMachine.ParameterKind.Trigger))
                continue;
            var holds = true;
            foreach (var condition in way.Conditions)
                holds &= IsMet(condition);
            if (!holds)
                continue;
            // Triggers are used up only after all conditions hold; one that waits for another
            // condition stays set.
            foreach (var condition in way.Conditions)
            {
                if (m_machine!.Parameters[condition.Parameter] == AnimationMachine.ParameterKind.Trigger)
                    m_parameters[condition.Parameter] = 0;
            }
            Enter(m_machine!.States[way.To], way.Fade);
            return true;
        }
        return false;
    }

    private void RunTransitions()
    {
        // Several transitions may follow each other in one step, those from anywhere first. The
        // limit of 10 ends a circle of states whose conditions all hold.
        for (var i = 0; i < 10 && m_state != null && (TryTransition(m_machine!.FromAnywhere) || TryTransition(m_state.Transitions)); i++)
        {
        }
    }

    private void Step(float seconds)
    {
        if (m_state == null)
            return;
        var state = m_state;
        m_time += seconds * m_speed * state.Speed * (state.SpeedParameter is { } parameter ? GetFloat(parameter) : 1);
        // Played backwards past the start, a loop continues from its end: -0.25 with length 1
        // becomes 0.75. Other states stop at 0. Moving m_calledTo along keeps the jump from
        // running the calls in between.
        if (m_time < 0)
            m_time = m_calledTo = state is { Loops: true, Length: > 0 } ? state.Length + m_time % state.Length : 0;
        // The absolute value lets a fade finish when playing backwards; the state's own speed
        // doesn't affect it.
        m_fade += seconds * Math.Abs(m_speed);
        Show();
        // A called method may change the state or hide the object, hence the check after it.
        RunCalls(state);
        if (m_state != state || !OnEnableCalled)
            return;
        // Comes before the wrap below, since a transition at the end needs a time that has reached
        // the length.
        RunTransitions();
        if (m_state != state && m_state != null)
            Show();
        else if (m_state is { Loops: true, Length: > 0 } && m_time >= m_state.Length)
            (m_time, m_calledTo) = (m_time % m_state.Length, -1);
    }

    private void Show()
    {
        if (m_state == null)
            return;
        var time = m_state.Loops && m_state.Length > 0 ? m_time % m_state.Length : m_time;
        foreach (var track in m_state.Tracks)
        {
            if (ValueOf(track) is not { } animated)
                continue;
            var value = track.Curve.At(time);
            // A scale curve with fewer than three parts leaves depth unscaled.
            if (track.Curve.Parts < 3 && track.What == "scale")
                value.Z = 1;
            // A quarter through the fade, InOut gives about 0.16, so the value is still mostly the
            // old one.
            if (m_fade < m_fadeLength && m_fadeFrom.TryGetValue((track.Path, track.What), out var from))
                value = Vector4.Lerp(from, value, Ease.Apply(EaseKind.InOut, m_fade / m_fadeLength));
            animated.Set(value);
        }
    }

    private void RunCalls(AnimationMachine.State state)
    {
        var from = m_calledTo;
        m_calledTo = m_time;
        foreach (var call in state.Calls)
        {
            // The start is excluded and the end included, so that neighbouring steps don't run a
            // call twice. Backwards the range is empty and nothing runs.
            if (call.At > from && call.At <= m_time)
                CallMethod(call);
            if (m_state != state || !OnEnableCalled)
                return;
        }
    }

    /// <summary>Calls a method by its name, on this object or the nearest parent with a component that has it.</summary>
    private void CallMethod(AnimationMachine.Call call)
    {
        for (var o = Object; o != null; o = o.Parent)
        {
            // Copied because the called method may add or remove components.
            foreach (var component in o.Components.ToArray())
            {
                // Goes through the base types one by one, since reflection doesn't return the
                // private methods of a base type with those of the derived one.
                for (var type = component.GetType(); type != null && type != typeof(Component); type = type.BaseType)
                {
                    var method = type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                        .FirstOrDefault(m => m.Name == call.Method && m.GetParameters().Length <= 1);
                    if (method == null)
                        continue;
                    try
                    {
                        var parameters = method.GetParameters();
                        method.Invoke(component, parameters.Length == 0 ? null : [TemplateValues.Read(parameters[0].ParameterType, call.Value ?? "", Object, component)]);
                    }
                    catch (Exception e)
                    {
                        // Reflection wraps what the method throws; the inner exception is the
                        // useful one.
                        Log.Exception((e as TargetInvocationException)?.InnerException ?? e, component);
                    }
                    // Only the first match is called, even if it failed.
                    return;
                }
            }
        }
        Log.Warning($"{this}: nobody here or above has a method \"{call.Method}\"");
    }

    internal static void StepAll()
    {
        // Steps run callbacks that may enable or disable animators, which would change s_all
        // during the loop. The check below passes over those disabled meanwhile.
        s_stepping.AddRange(s_all);
        foreach (var animator in s_stepping)
        {
            if (animator.OnEnableCalled && !animator.Doomed)
                animator.Step(animator.m_realTime ? GameTime.RealDelta : GameTime.Delta);
        }
        s_stepping.Clear();
    }

    internal static void Reset() => s_all.Clear();
}
