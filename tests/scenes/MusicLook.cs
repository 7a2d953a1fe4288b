using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Each set of music through the phases of a battle, as the game would change them.</summary>
public sealed class MusicLook : TestScene
{
    private static readonly (string Event, string Piece)[] s_phases =
    [
        ("music/matchmaking", "matchmaking"), ("music/idle", "battle_idle"), ("music/battle_small_damage", "battle_normal"),
        ("music/battle_death", "battle_intensive"),
    ];

    private SceneObject m_audio = null!;

    internal override void Close()
    {
        m_audio.Require<BeatPlayer>().StopMusic();
        m_audio.DestroyNow();
        base.Close();
    }

    protected override void Show()
    {
        m_audio = Content.Load<SceneObject>("Audio")!.Copy(name: "Audio");
        var player = m_audio.Require<BeatPlayer>();
        var line = Add("ui/title").Require<Label>();
        // A map's name begins with the theme that it sounds like.
        foreach (var (map, set) in new[] { ("Theme1_1", "nature"), ("Theme2_1", "winter"), ("Theme3_1", "city"), ("Theme4_1", "fireash") })
        {
            Then($"{set}: silence", () =>
            {
                player.StopMusic();
                BeatPlayer.MapSelected(map);
                Assert.False(SoundEvents.IsPlaying($"{set}/battle_normal"));
            }, 0.2f);
            foreach (var (name, piece) in s_phases)
            {
                // Changes wait for the bar line and take a bar more.
                Then($"{set}: {piece}", () =>
                {
                    line.Text = $"{set}/{piece}";
                    SoundEvents.Post(name);
                }, 7);
                Then($"{set} plays {piece}", () => Assert.Equal($"{set}/{piece}", BeatPlayer.CurrentMusic), 0);
            }
            Then($"{set}: victory", () =>
            {
                line.Text = $"{set}/win";
                SoundEvents.Post("music/result_victory");
            }, 29);
            Then("the rest is silence", () => Assert.Equal("", BeatPlayer.CurrentMusic), 0);
        }
    }
}
