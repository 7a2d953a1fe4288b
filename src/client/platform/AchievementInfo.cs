/*
 * Carries the progress of one achievement, as ISocialGameService.LoadAchievements passes it to its
 * callback.
 */
namespace Zorth.Client.Platform;

public sealed record AchievementInfo(string Id, double PercentCompleted, bool Completed);
