/*
 * Holds one tutorial step as plain data: the quest it belongs to, the bubble and arrow to show,
 * the element to highlight, the action to run and the condition for leaving it.
 */
namespace Zorth.Rules.Tables;

public sealed partial class TutorialRow : BaseRow
{
    public enum BubbleType
    {
        /// <summary>
        /// Lies at -1, so the default value of the enum is Left. A nullable Bubble can thus be
        /// null, None or a real shape, and readers must handle the first two apart.
        /// </summary>
        None = -1,
        Left = 0,
        Right = 1,
        Box = 2,
    }

    public enum ArrowDirection
    {
        Left = 0,
        Right = 1,
        Top = 2,
        Bottom = 3,
    }

    public enum Trigger
    {
        START_TRAINING_CREW_LEVEL = 0,
        LEVEL_CREW = 1,
        PICK_TALENT = 2,
        SELECT_TALENT = 3,
        SELECT_CREW = 4,
        ENTER_HUB = 5,
        ENTER_SHIPYARD = 6,
        ENTER_CREW = 7,
        ENTER_SHOP = 8,
        ENTER_MATCHMAKING = 9,
        ENTER_BATTLE_MENU = 10,
        OPEN_BOX = 11,
        ENTER_ITEM_INFO = 12,
        EXIT_ITEM_INFO = 13,
        LEVEL_UP_ITEM = 14,
        ENTER_BOX_INFO = 15,
        ADD_INVENTORY = 16,
        FIT_ITEM = 17,
        ENTER_SCRAP_ITEM = 18,
        SCRAP_ITEM = 19,
        SCREEN_CLICKED = 20,
        ENTER_SKIN_SHOP = 21,
        SKIN_PREVIEWED = 22,
        SKIN_PURCHASE_INIT = 23,
        SKIN_PURCHASE_CONFIRMED = 24,
        SKIN_PURCHASED = 25,
        ENTER_SKIN_TAB = 26,
        SKIN_APPLIED = 27,
    }

    public int QuestID;
    public int? QuestStepID;
    public int Depth;
    public string? Name;
    public string? Text;
    public BubbleType? Bubble;
    /// <summary>
    /// Nullable because 0 is a real trigger: without null, a step with no condition would read as
    /// START_TRAINING_CREW_LEVEL.
    /// </summary>
    public Trigger? ExitCondition;
    public bool? NoDimming;

    /// <summary>The name of the screen element to highlight.</summary>
    public string? Highlight;
    /// <summary>
    /// Null means that no arrow is given, while 0 is Left.
    /// </summary>
    public ArrowDirection? Arrow;

    /// <summary>The name of the action to run at this step.</summary>
    public string? Run;
    public List<string> RunArguments = [];
}
