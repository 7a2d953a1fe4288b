/*
 * Checks the link to a social network: which user ids may become file names, what of a failed
 * login reaches the log, and how a login without a token ends. The controller talks to the static
 * FaceBookController.Network, which the tests swap for a Fake and restore in a finally block. The
 * Fake answers within the call itself, so the loop's steps are there for the controller and its
 * alert, not for the network.
 */
using System.Text.Json;
using Zorth.Client.Platform;
using Zorth.Client.Social.Friendships;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class SocialNetworkTests
{
    /// <summary>
    /// The id becomes part of a file name, so separators, a colon and an empty id give null instead
    /// of a path. Letters, digits, "_" and "-" pass.
    /// </summary>
    [Theory]
    [InlineData("10223_a-B", true)]
    [InlineData("../../../.profile", false)]
    [InlineData("a/b", false)]
    [InlineData("C:x", false)]
    [InlineData("", false)]
    public void OnlyPlainNamesLeadToAPicture(string id, bool isGood) =>
        Assert.Equal(isGood ? Path.Combine(ProfilePictures.Folder, $"avatar_{id}.jpg") : null, ProfilePictures.PathOf(id));

    [Fact]
    public void WhatTheNetworkSaysOfALoginIsNotLogged()
    {
        var (network, lines) = (FaceBookController.Network, new List<string>());
        // A named method, so that the same handler can be taken off the static event again.
        void Hear(LogLevel level, string text) => lines.Add(text);
        using var loop = new HeadlessLoop();
        Log.Written += Hear;
        try
        {
            FaceBookController.Network = new Fake();
            var link = SceneObject.Create("Link").AddComponent<FaceBookController>();
            loop.Step(2);
            link.Login(null);
        }
        finally
        {
            Log.Written -= Hear;
            FaceBookController.Network = network;
        }
        // Without this line the next assertion would also hold if nothing had been logged at all.
        Assert.Contains(lines, line => line.EndsWith("error"));
        // The Fake's refusal reads "a secret was refused", and that text must not turn up in any
        // line.
        Assert.DoesNotContain(lines, line => line.Contains("secret"));
    }

    [Fact]
    public void ALoginWithoutATokenIsToldAndEnds()
    {
        var network = FaceBookController.Network;
        using var loop = new HeadlessLoop();
        try
        {
            // Logged in, but with a Token that is null: the contradiction under test.
            FaceBookController.Network = new Fake { IsLoggedIn = true };
            var link = SceneObject.Create("Link").AddComponent<FaceBookController>();
            loop.Step(2);
            // The login lasts until the player has closed the alert; the click below is what ends
            // it.
            Assert.True(link.IsLoggedIn);
            Scenes.FindOne<AlertBox>()!.NeutralClicked();
            loop.Step(2);
            Assert.False(link.IsLoggedIn);
        }
        finally
        {
            FaceBookController.Network = network;
        }
    }

    private sealed class Fake : ISocialNetwork
    {
        public bool IsInitialized { get; private set; }
        public bool IsLoggedIn { get; set; }
        public (string UserId, string Text)? Token => null;

        public void Initialize(Action done)
        {
            // Set before the callback, so that whoever is called back already finds the network
            // initialized.
            IsInitialized = true;
            done();
        }

        public void LogIn(IReadOnlyList<string> permissions, Action<bool, string?> done) => done(false, "a secret was refused");
        public void LogOut() => IsLoggedIn = false;
        /// <summary>
        /// Answers with neither data nor an error.
        /// </summary>
        public void Get(string path, Action<JsonElement?, string?> done) => done(null, null);
        public void LogPurchase(float amount, string currency, IReadOnlyDictionary<string, object> parameters) { }
        public void LogEvent(string name, float? value, IReadOnlyDictionary<string, object>? parameters) { }
        public void SetDataProcessingOptions(IReadOnlyList<string> options, int country, int state) { }
        public void SetAutomaticEvents(bool areOn) { }
    }
}
