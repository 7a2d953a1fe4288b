using System.Numerics;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Plays sounds for named events. The files in content/sounds decide which sound an event plays.</summary>
public static class SoundEvents
{
    public const string MusicGroup = "Audio_Music";
    public const string EffectsGroup = "Audio_SFX";

    /// <summary>The cut-off frequency for near sounds, and by how much further away a sound must be to have half of it.</summary>
    private const float Air = 16000, HalfClear = 5;

    /// <summary>How fast sounds get quieter with the distance. A little faster than in reality, so that distant fights don't cover the player's own.</summary>
    private const float Fading = 1.25f;

    private const string SpeedParameter = "speed", DistanceParameter = "distance";

    /// <summary>If the next bar begins within so many seconds, new music waits for it.</summary>
    private const double Near = 0.1;

    private sealed record Waiting(string Name, string Resolved, SceneObject? Owner, Action<double>? Played, Task<SoundBuffer[]> Work, double Asked);

    private static readonly Dictionary<string, SoundGroup> s_groups = new()
    {
        [MusicGroup] = new SoundGroup(MusicGroup),
        [EffectsGroup] = new SoundGroup(EffectsGroup),
    };

    private static readonly List<(string Name, Func<string, SoundAction, bool> Handler)> s_listeners = [];
    private static readonly List<Waiting> s_waiting = [];

    private static readonly object s_nobody = new();

    /// <summary>The values of <see cref="SetParameter"/> by owner; freed with the owner.</summary>
    private static readonly ConditionalWeakTable<object, Dictionary<(string Event, string Parameter), float>> s_parameters = [];
    private static readonly Dictionary<string, int> s_lastVersion = [];
    private static readonly float[] s_silent = new float[2 * Synth.Rate / 4];
    private static double s_due;
    private static bool s_preparesEffects;

    /// <summary>The pieces that are still to be rendered ahead.</summary>
    private static readonly HashSet<string> s_ahead = [];

    /// <summary>Ends when all pieces have been rendered ahead.</summary>
    internal static Task Preparing { get; private set; } = Task.CompletedTask;

    public static SoundBook Book { get; private set; } = new();

    /// <summary>The listener's position and direction to the right, and the distance up to which sounds keep their full volume.</summary>
    public static (Vector3 Position, Vector3 Right, float Reach) Listener { get; set; } = (Vector3.Zero, Vector3.UnitX, 12);

    /// <summary>Raised for each posted event, with the sound that it plays, if any; for tests and recordings.</summary>
    public static event Action<string, SoundAction, SceneObject?, string?>? Posted;

    public static SoundGroup Group(string name) => s_groups[name];

    public static void Load(string folder)
    {
        Book = SoundBook.Read(folder);
        foreach (var problem in Book.Problems)
            Log.Error($"content/sounds/{problem}");
    }

    /// <summary>Renders the sound of an event ahead, so that it can start at once. Music is rendered one piece after the other, to leave processor cores to the game.</summary>
    public static void Prepare(string name)
    {
        var book = Book;
        if (book.Resolve(name) is not { } resolved)
            return;
        if (!book.IsPiece(resolved))
        {
            book.Render(resolved);
            return;
        }
        lock (s_ahead)
            s_ahead.Add(resolved);
        Preparing = Preparing.ContinueWith(_ => IsTurnOf(resolved) ? book.Render(resolved) : Task.CompletedTask, TaskScheduler.Default)
            .Unwrap().ContinueWith(_ => { }, TaskScheduler.Default);
    }

    private static bool IsTurnOf(string piece)
    {
        lock (s_ahead)
            return s_ahead.Remove(piece);
    }

    /// <summary>Frees the pieces whose names begin with a text, and cancels their rendering if it hasn't begun.</summary>
    public static void Forget(string start)
    {
        lock (s_ahead)
            s_ahead.RemoveWhere(piece => piece.StartsWith(start, StringComparison.Ordinal));
        Book.Forget(start);
    }

    /// <summary>Renders all effects ahead, so that the first ones aren't late, as soon as there is a sound device or a recorder that hears them.</summary>
    public static void PrepareEffects() => s_preparesEffects = true;

    /// <summary>Calls a handler when an event is posted. If it returns true, the event plays no sound.</summary>
    public static void Listen(string name, Func<string, SoundAction, bool> handler) => s_listeners.Add((name, handler));

    public static void StopListening(Func<string, SoundAction, bool> handler) => s_listeners.RemoveAll(l => l.Handler == handler);

    /// <summary>Posts an event, which plays, stops or changes its sound.</summary>
    /// <param name="owner">The object from whose position the sound comes; null for none.</param>
    /// <param name="played">Called when the sound begins, with its position in seconds; that is negative while music waits for the next bar.</param>
    public static void Post(string? name, SoundAction action = SoundAction.Play, SceneObject? owner = null, Action<double>? played = null)
    {
        if (string.IsNullOrEmpty(name))
            return;
        Posted?.Invoke(name, action, owner, Book.Resolve(name));
        foreach (var listener in s_listeners.Where(l => l.Name == name).ToArray())
        {
            if (listener.Handler(name, action))
                return;
        }
        if (name == "music/sets")
        {
            End(v => IsOfSet(v.EventName));
            s_waiting.RemoveAll(w => IsOfSet(w.Name));
            return;
        }
        if (name == "stopSFX")
        {
            End(v => v.Group.Name == EffectsGroup);
            s_waiting.RemoveAll(w => !Book.IsPiece(w.Resolved));
            return;
        }
        if (Book.Resolve(name) is not { } resolved)
            return;
        if (action == SoundAction.Play)
        {
            var recipe = Book.Recipe(resolved);
            if (recipe is { IsEcho: true } && !IsHeard(recipe.Stops))
                return;
            foreach (var stopped in recipe?.Stops ?? [])
            {
                End(v => v.Recipe.Split(' ')[0] == stopped);
                s_waiting.RemoveAll(w => w.Resolved.Split(' ')[0] == stopped);
            }
            var wait = new Waiting(name, resolved, owner, played, Book.Render(resolved), SoundClock.Now);
            if (!wait.Work.IsCompleted || !Begin(wait))
                s_waiting.Add(wait);
            return;
        }
        if (action is SoundAction.Stop or SoundAction.StopAll)
            s_waiting.RemoveAll(w => w.Name == name && (action == SoundAction.StopAll || owner == null || w.Owner == owner));
        Change(name, action, owner, played);
    }

    /// <summary>
    /// Sets a value that changes an event's sounds for one owner. A higher "speed" makes them higher and louder; "distance" is that from which the sound
    /// began, and makes distant ones duller.
    /// </summary>
    public static void SetParameter(string name, SceneObject? owner, float value, string parameter = SpeedParameter) =>
        s_parameters.GetOrCreateValue(owner ?? s_nobody)[(name, parameter)] = value;

    /// <summary>The last value of <see cref="SetParameter"/>; null if there is none.</summary>
    public static float? GetParameter(string name, SceneObject? owner, string parameter = SpeedParameter) =>
        s_parameters.TryGetValue(owner ?? s_nobody, out var parameters) && parameters.TryGetValue((name, parameter), out var value) ? value : null;

    /// <summary>Sets the volume of an event's sounds, from 0 to 1.</summary>
    public static void SetVolume(string name, SceneObject? owner, float volume)
    {
        lock (Mixer.Gate)
        {
            foreach (var voice in Mixer.Voices)
            {
                if (voice.EventName == name && voice.Owner == owner)
                    voice.Gain = Math.Clamp(volume, 0, 1);
            }
        }
    }

    /// <summary>The length of an event's sound in seconds; 0 until it has been rendered.</summary>
    public static double LengthOf(string name) =>
        Book.Resolve(name) is { } resolved && Book.Render(resolved) is { IsCompletedSuccessfully: true, Result: [var first, ..] } ? first.Seconds : 0;

    /// <summary>Whether an event's sound is playing. Allocates no memory, since ships ask in each frame.</summary>
    public static bool IsPlaying(string name, SceneObject? owner = null)
    {
        lock (Mixer.Gate)
        {
            foreach (var voice in Mixer.Voices)
            {
                if (voice.EventName == name && (owner == null || voice.Owner == owner) && !voice.IsLeaving)
                    return true;
            }
            foreach (var waiting in s_waiting)
            {
                if (waiting.Name == name && (owner == null || waiting.Owner == owner))
                    return true;
            }
            return false;
        }
    }

    /// <summary>Copies the latest samples played, the oldest first.</summary>
    public static void CopyLatest(Span<float> into) => Mixer.CopyLatest(into);

    private static bool IsHeard(string[] recipes)
    {
        lock (Mixer.Gate)
            return Mixer.Voices.Any(v => !v.IsLeaving && recipes.Contains(v.Recipe.Split(' ')[0]));
    }

    private static bool IsOfSet(string name) => name.IndexOf('/') is > 0 and var slash && Book.SetNames.Contains(name[..slash]);

    private static void End(Predicate<Voice> which)
    {
        lock (Mixer.Gate)
        {
            foreach (var voice in Mixer.Voices)
            {
                if (which(voice))
                    voice.StopIn = 0;
            }
        }
    }

    private static void Change(string name, SoundAction action, SceneObject? owner, Action<double>? played)
    {
        lock (Mixer.Gate)
        {
            var line = IsOfSet(name) ? BarLine(name) : (Wait: 0, Inside: 0);
            foreach (var voice in Mixer.Voices)
            {
                if (voice.EventName != name || action != SoundAction.StopAll && owner != null && voice.Owner != owner)
                    continue;
                switch (action)
                {
                    case SoundAction.Pause:
                        (voice.StopIn, voice.PauseThen) = (line.Wait, true);
                        break;
                    case SoundAction.Resume:
                        voice.Resume();
                        played?.Invoke(voice.Position / Synth.Rate + SoundClock.SinceMixed);
                        break;
                    default:
                        voice.StopIn = line.Wait;
                        break;
                }
            }
        }
    }

    /// <summary>Fades out the playing music, except for pieces that are ending anyway, so that two never play at once.</summary>
    private static void FadeOutMusic()
    {
        foreach (var other in Mixer.Voices)
        {
            if (other.Group.Name == MusicGroup && !other.IsLeaving && !other.Paused)
                other.FadeOut(Synth.ToSamples(800));
        }
    }

    /// <summary>The number of samples until the next bar of the set's playing piece, if that is near; else the number since the last bar began.</summary>
    private static (int Wait, int Inside) BarLine(string name)
    {
        var set = name[..(name.IndexOf('/') + 1)];
        foreach (var voice in Mixer.Voices)
        {
            if (!voice.EventName.StartsWith(set, StringComparison.Ordinal) || !voice.Buffer.Loops || voice.HasEnded || voice.Paused || voice.Delay > 0)
                continue;
            var bar = 4 * 60f / Book.BpmOf(set[..^1]) * Synth.Rate;
            var inside = voice.Position % bar;
            return bar - inside <= Synth.Rate * Near ? ((int)(bar - inside), 0) : (0, (int)inside);
        }
        return (0, 0);
    }

    private static bool Begin(Waiting wait)
    {
        var versions = wait.Work.IsCompletedSuccessfully ? wait.Work.Result : [];
        if (versions.Length == 0)
        {
            if (wait.Work.Exception is { } e)
                Log.Error($"Sound \"{wait.Resolved}\": {e.InnerException?.Message}");
            return true;
        }
        var music = Book.IsPiece(wait.Resolved);
        var version = 0;
        if (versions.Length > 1)
        {
            version = Random.Shared.Next(versions.Length - 1);
            if (version >= s_lastVersion.GetValueOrDefault(wait.Resolved, versions.Length))
                version++;
            s_lastVersion[wait.Resolved] = version;
        }
        var voice = new Voice(wait.Name, wait.Resolved, versions[version], s_groups[music ? MusicGroup : EffectsGroup], wait.Owner);
        if (versions.Length > 1)
        {
            voice.Speed = 0.98 + 0.04 * Random.Shared.NextDouble();
            voice.Gain = Decibels.ToGain(2 * Random.Shared.NextSingle() - 1);
        }
        Place(voice);
        lock (Mixer.Gate)
        {
            if (music && IsOfSet(wait.Name))
                (voice.Delay, voice.Position) = BarLine(wait.Name);
            // A short piece that isn't part of the set plays over the music.
            if (music && (voice.Buffer.Loops || !IsOfSet(wait.Name)))
                FadeOutMusic();
            if (!music && voice.Buffer.Loops)
            {
                if (Mixer.Voices.Any(v => v.EventName == wait.Name && v.Owner == wait.Owner && !v.IsLeaving))
                    return true;
                voice.FadeLength = Synth.ToSamples(Book.Recipe(wait.Resolved)!.FadeMs);
                voice.FadeIn(voice.FadeLength);
            }
            else if (voice.Position > 0)
            {
                voice.FadeIn(voice.FadeLength);
            }
        }
        if (Mixer.Add(voice))
            wait.Played?.Invoke((voice.Position - voice.Delay) / Synth.Rate + SoundClock.SinceMixed);
        return true;
    }

    private static void Place(Voice voice)
    {
        if (voice.Owner is not { } owner)
            return;
        if (!owner.IsAlive())
        {
            if (voice.Buffer.Loops)
                voice.StopIn = 0;
            return;
        }
        if (owner.Transform is RectTransform)
            return;
        var to = owner.Transform.Position - Listener.Position;
        var distance = to.Length();
        var gain = distance > Listener.Reach ? MathF.Pow(Listener.Reach / distance, Fading) : 1;
        var side = distance > 0.01f ? Vector3.Dot(to / distance, Listener.Right) * 0.6f : 0;
        voice.Nearness = gain;
        var beyond = MathF.Max(distance - Listener.Reach, 0);
        if (s_parameters.TryGetValue(owner, out var parameters))
        {
            if (parameters.TryGetValue((voice.EventName, SpeedParameter), out var speed))
            {
                voice.Speed += (0.75 + 0.25 * Math.Min(speed, 2) - voice.Speed) * Math.Min(1, GameTime.RealDelta / 0.2);
                gain *= 0.4f + 0.6f * Math.Min(speed, 1);
            }
            if (parameters.TryGetValue((voice.EventName, DistanceParameter), out var began))
                beyond += MathF.Max(began - Listener.Reach, 0);
        }
        voice.Clearness = beyond > 0 ? 1 - MathF.Exp(-2 * MathF.PI * Air / (1 + beyond / HalfClear) / Synth.Rate) : 1;
        voice.WantedLeft = gain * MathF.Min(1, 1 - side);
        voice.WantedRight = gain * MathF.Min(1, 1 + side);
    }

    /// <summary>Updates positions and volumes, starts sounds that have been rendered, and mixes if there is no sound device. Called in each frame.</summary>
    internal static void Step()
    {
        if (s_preparesEffects && (SoundDevice.IsOpen || Mixer.Recorder != null))
        {
            s_preparesEffects = false;
            foreach (var resolved in Book.Effects)
                Book.Render(resolved);
        }
        for (var i = s_waiting.Count - 1; i >= 0; i--)
        {
            if (i >= s_waiting.Count || !s_waiting[i].Work.IsCompleted)
                continue;
            var wait = s_waiting[i];
            s_waiting.RemoveAt(i);
            // An effect that is ready too late isn't played.
            if (wait.Work.IsCompletedSuccessfully && !wait.Work.Result.Any(b => b.Loops) && !Book.IsPiece(wait.Resolved) && SoundClock.Now - wait.Asked > 0.25)
                continue;
            Begin(wait);
        }
        lock (Mixer.Gate)
        {
            foreach (var voice in Mixer.Voices)
                Place(voice);
            Mixer.MuteFarLoops();
        }
        if (!SoundDevice.IsOpen)
        {
            s_due += GameTime.RealDelta * Synth.Rate;
            for (; s_due >= 1; s_due -= Math.Min((int)s_due, s_silent.Length / 2))
                Mixer.Render(s_silent.AsSpan(0, 2 * Math.Min((int)s_due, s_silent.Length / 2)));
        }
        SoundClock.Step();
    }

    internal static void Reset()
    {
        s_listeners.Clear();
        s_waiting.Clear();
        s_parameters.Clear();
        s_due = 0;
        s_preparesEffects = false;
        Mixer.Reset();
        SoundClock.Reset();
    }
}
