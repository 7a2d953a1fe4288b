using Zorth.UI;

namespace Zorth.Scenes;

public sealed class SampleNotice : NotificationPopup;
