/*
 * Adds nothing to NotificationPopup but a type to create.
 */
using Zorth.Client.Ui;

namespace Zorth.Scenes;

public sealed class SampleNotice : NotificationPopup;
