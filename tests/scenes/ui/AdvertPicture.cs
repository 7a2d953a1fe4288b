/*
 * Feeds pictures to the advert service by hand and checks the popup that shows them. The handler
 * for the placement makes a popup from each content and counts clicks; three pictures are then
 * left by escape, by the close button and by a tap on the picture, and only the last may count.
 */
using Zorth.Client.Adverts;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>A picture from a network of adverts, in front of the harbour.</summary>
public sealed class AdvertPicture : GameScene
{
    /// <summary>
    /// Searched for at each use, so it turns null once the popup is gone.
    /// </summary>
    private static CrossPromoPopup? Popup => Engine.Scenes.FindOne<CrossPromoPopup>();

    protected override void Play()
    {
        OpenHub();
        var service = new Orvex.Ads(new Orvex.Session(new Orvex.IdentitySessionParameters()));
        var clicks = 0;
        // Must be added before the first Show, which asserts that the service takes the content.
        service.AddPlacement(Ads.CrossPromoPlacement, (_, _, content) => Content.Load<SceneObject>("CrossPromoPopup")!.Copy().Require<CrossPromoPopup>().Prepare(content, () => clicks++));
        void Show(string picture) => Assert.True(service.TellContent(Ads.CrossPromoPlacement, "image/jpg", Content.ReadBytes(picture)!));
        Then("a picture comes", () => Show("loading/glass-reef.jpg"), 0.6f);
        // Compares width to height of the frame with that of the texture, so the check holds for a
        // picture of any size.
        ThenSee("it keeps its proportions", () => Popup!.Object.Find("Picture")! is var frame
            && frame.Require<Picture>().Texture is { } picture && MathF.Abs(frame.Rect.Width / frame.Rect.Height - picture.Width / (float)picture.Height) < 0.01f);
        ThenEscape();
        ThenSee("it is closed, and nobody is asked to quit", () => Popup == null && !Manager.IsShowingDialog());
        Then("the next one", () => Show("loading/Splash.jpg"), 0.6f);
        // The button lies inside the picture, so this also shows that its tap doesn't reach the
        // picture as a click.
        Then("close it", () => Tap(Popup!.Object.Find("Picture/Close")!));
        ThenSee("it was no click", () => Popup == null && clicks == 0);
        Then("another", () => Show("loading/harbour.jpg"), 0.6f);
        Then("that is interesting", () => Tap(Popup!.Object.Find("Picture")!));
        ThenSee("the network hears it", () => Popup == null && clicks == 1);
    }
}
