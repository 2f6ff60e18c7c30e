/*
 * Holds nothing but compile-time names, grouped by the part before the first "/". A name goes to
 * SoundManager::Play or PlaySound, a bank's name to LoadBankAsync or UnloadBank, and each of these
 * passes it through PellwynTools::GetSoundEvent before the audio gets it. As the folders are not
 * part of an event's own name, the last parts have to differ across all groups: "Map/Open" and
 * "UI/Open" would ask for the same event.
 */
#pragma once

// Every sound of the game by the name under which the code asks for it. Only what stands behind the last "/" is the
// event's own name, as in assets/Sounds/Events.json.
struct SoundEvents {
    // Banks of sounds that are loaded together.
    static constexpr const char* BANK_GAME = "Banks/Board";
    // A bank is loaded and unloaded, not played. LoadBank takes its name unchanged, so it needs
    // "Map" rather than this constant.
    static constexpr const char* BANK_MAP = "Banks/Map";

    // Music, and the player's switches.
    static constexpr const char* MUSIC_ON = "General/MusicOn";
    // Playing this name leaves the player's saved switch alone. SoundManager::EnableMusic is what
    // changes the switch, and WWiseSoundManager then posts "MusicOff" from a constant of its own,
    // so a new name has to be entered in both places.
    static constexpr const char* MUSIC_OFF = "General/MusicOff";
    // The first event WWiseSoundManager sends once its default bank is loaded, ahead of the sounds
    // that have been waiting.
    static constexpr const char* MUSIC_INIT = "General/MusicInit";
    static constexpr const char* MUSIC_SCENE_SPLASH = "General/MusicSceneSplash";
    static constexpr const char* MUSIC_SCENE_MAP = "General/MusicSceneMap";
    static constexpr const char* MUSIC_SCENE_GAME = "General/MusicSceneGame";
    // "MusicSceneGame" is also the beginning of this name and the next, so names have to be
    // compared whole and not by their beginnings.
    static constexpr const char* MUSIC_SCENE_GAME_WIN = "General/MusicSceneGameWin";
    static constexpr const char* MUSIC_SCENE_GAME_LOSE = "General/MusicSceneGameLose";
    // Likewise begins with the whole of "MusicSceneMap", yet is an event of its own.
    static constexpr const char* MUSIC_SCENE_MAP_EDIT_MODE = "General/MusicSceneMapEditMode";
    // WWiseSoundManager posts "EffectsOn" or "EffectsOff" from its own constants, at each change
    // of the switch and also once at the start, when the saved value is restored.
    static constexpr const char* EFFECTS_ON = "General/EffectsOn";
    static constexpr const char* EFFECTS_OFF = "General/EffectsOff";
    // Unlike switching the music off through EnableMusic, playing this writes nothing to the
    // settings.
    static constexpr const char* MUSIC_FADE_OUT = "General/MusicFadeOut";

    // Board and level.
    static constexpr const char* TUTORIAL_POPUP_IN = "Game/TutorialPopUpIn";
    static constexpr const char* TUTORIAL_COMPLETE = "Game/TutorialComplete";
    static constexpr const char* GAME_INTRO = "Game/GameIntro";
    static constexpr const char* GAME_BOARD_APPEARS = "Game/GameBoardAppears";
    static constexpr const char* TILE_FALL = "Game/TileFall";
    static constexpr const char* TILE_DESTROY_NORMAL = "Game/TileDestroyNormal";
    static constexpr const char* TILE_DESTROY_SPECIAL = "Game/TileDestroySpecial";
    // The value spells "Objetive" where the constant has OBJECTIVE. The value is what gets looked
    // up, so search for that spelling, here and in the names below.
    static constexpr const char* TILE_DESTROY_OBJECTIVE = "Game/TileDestroyObjetive";
    static constexpr const char* TILE_DESTROY_EXPLOSION = "Game/TileDestroyExplosion";
    static constexpr const char* TILE_OBJECTIVE_GOAL = "Game/TileObjetiveGoal";
    // Separate from TILE_OBJECTIVE_GOAL, whose value it begins with; playing one does not play the
    // other.
    static constexpr const char* TILE_OBJECTIVE_GOAL_COMPLETE = "Game/TileObjetiveGoalComplete";
    static constexpr const char* TILE_TOUCH = "Game/TileTouch";
    static constexpr const char* TILE_SWITCH = "Game/TileSwitch";
    static constexpr const char* TILE_SWITCH_BACK = "Game/TileSwitchBack";
    // Four kinds of tile have a creation sound: directional, bomb, color bomb and objective
    // destroyer. The activation names below follow the same four.
    static constexpr const char* TILE_CREATION_DIRECTIONAL = "Game/TileCreationDirectional";
    static constexpr const char* TILE_CREATION_BOMB = "Game/TileCreationBomb";
    static constexpr const char* TILE_CREATION_COLOR_BOMB = "Game/TileCreationColorBomb";
    static constexpr const char* TILE_CREATION_OBJECTIVE_DESTROYER = "Game/TileCreationObjetiveDestroyer";
    static constexpr const char* TILE_ACTIVATION_DIRECTIONAL = "Game/TileActivationDirectional";
    static constexpr const char* TILE_ACTIVATION_BOMB = "Game/TileActivationBomb";
    static constexpr const char* TILE_ACTIVATION_COLOR_BOMB = "Game/TileActivationColorBomb";
    // The text stands only in the m_ constant, and the name below points to the same characters.
    // Change the text here and both follow.
    static constexpr const char* m_TILE_ACTIVATION_OBJECTIVE_DESTROYER_INIT =
        "Game/TileActivationObjetiveDestroyerInit";
    static constexpr const char* TILE_ACTIVATION_OBJECTIVE_DESTROYER_INIT = m_TILE_ACTIVATION_OBJECTIVE_DESTROYER_INIT;
    // The objective destroyer is the one kind whose activation is split in two, with one event for
    // its beginning and this one for its end. The caller has to play both.
    static constexpr const char* m_TILE_ACTIVATION_OBJECTIVE_DESTROYER_FINISH =
        "Game/TileActivationObjetiveDestroyerFinish";
    static constexpr const char* TILE_ACTIVATION_OBJECTIVE_DESTROYER_FINISH =
        m_TILE_ACTIVATION_OBJECTIVE_DESTROYER_FINISH;
    // Double names exist for the bomb, the objective destroyer and the color bomb, but not for the
    // directional tile.
    static constexpr const char* TILE_ACTIVATION_DOUBLE_BOMB = "Game/TileActivationDoubleBomb";
    // Another pair of names with one text, as with the Init and Finish names above.
    static constexpr const char* m_TILE_ACTIVATION_DOUBLE_OBJECTIVE_DESTROYER =
        "Game/TileActivationDoubleObjetiveDestroyer";
    static constexpr const char* TILE_ACTIVATION_DOUBLE_OBJECTIVE_DESTROYER =
        m_TILE_ACTIVATION_DOUBLE_OBJECTIVE_DESTROYER;
    static constexpr const char* TILE_ACTIVATION_DOUBLE_COLOR_BOMB = "Game/TileActivationDoubleColorBomb";
    static constexpr const char* TILE_HINT = "Game/TileHint";
    static constexpr const char* TILE_MATCH = "Game/TileMatch";
    static constexpr const char* TILE_DROP = "Game/TileDrop";
    // The constant leaves out the "Tile" that the value has, so an event found in the data as
    // "TileLayeredBlockerHit" is better searched for here by its value.
    static constexpr const char* LAYERED_BLOCKER_HIT = "Game/TileLayeredBlockerHit";
    static constexpr const char* LAYERED_BLOCKER_DESTROY = "Game/TileLayeredBlockerDestroy";
    // An event of its own that has to be asked for; SoundManager does not send it after
    // TILE_MATCH.
    static constexpr const char* TILE_MATCH_STOP = "Game/TileMatchStop";
    static constexpr const char* BOARD_RESHUFFLE = "Game/BoardReshuffle";
    static constexpr const char* WIN_BOARD_COIN = "Game/WinBoardCoin";
    static constexpr const char* WIN_CONFETTI = "Game/WinConfetti";
    static constexpr const char* WIN_COIN_UP = "Game/WinCoinUp";
    static constexpr const char* WIN_STAR = "Game/WinStar";
    static constexpr const char* WIN_STAR_UP = "Game/WinStarUp";
    static constexpr const char* WIN_WELL_DONE = "Game/WinWellDone";
    // Music by its name, but it stands in the "Game" group and not in "General" with the other
    // music.
    static constexpr const char* MUSIC_RETRY_LEVEL = "Game/MusicRetryLevel";
    static constexpr const char* POWER_UP_HAMMER = "Game/PowerUpHammer";
    // The depth of folders makes no difference: this one comes down to "TileWineBottle", just as
    // "Game/TileFall" comes down to "TileFall".
    static constexpr const char* TILE_WINE_BOTTLE = "Game/Tiles/Wine/TileWineBottle";
    static constexpr const char* TILE_WINE_CRATE = "Game/Tiles/Wine/TileWineCrate";
    static constexpr const char* TILE_BARREL_HIT = "Game/Tiles/Barrel/TileBarrelHit";
    static constexpr const char* TILE_BARREL_BREAK = "Game/Tiles/Barrel/TileBarrelBreak";
    // Two separate events; nothing here picks between them, so the caller chooses the number.
    static constexpr const char* TILE_HONEY_POP_1 = "Game/Tiles/Honey/TileHoneyPop1";
    static constexpr const char* TILE_HONEY_POP_2 = "Game/Tiles/Honey/TileHoneyPop2";
    static constexpr const char* TILE_HONEY_BREAK = "Game/Tiles/Honey/TileHoneyBreak";
    static constexpr const char* TILE_HONEY_MATCH = "Game/Tiles/Honey/TileHoneyMatch";
    // The folder speaks of NormalTileBlocker and the event of TileLocked; only the latter takes
    // part in the lookup.
    static constexpr const char* TILE_LOCKED_HIT = "Game/Tiles/NormalTileBlocker/TileLockedHit";
    static constexpr const char* TILE_COLOR_ACCUMULATOR_FILL = "Game/Tiles/ColorAccumulator/TileColorAccumulatorFill";
    static constexpr const char* TILE_COLOR_ACCUMULATOR_END = "Game/Tiles/ColorAccumulator/TileColorAccumulatorEnd";
    static constexpr const char* TILE_LINKED_BLOCKER_HIT = "Game/Tiles/LinkedBlocker/TileLinkedBlockerHit";
    static constexpr const char* TILE_LINKED_BLOCKER_DESTROY = "Game/Tiles/LinkedBlocker/TileLinkedBlockerDestroy";
    static constexpr const char* TILE_GRAVITY_BLOCKER_MATCH = "Game/Tiles/GravityBlocker/TileGravityBlockerMatch";
    // The folder has "FourColor" and the event "FourColors", so one can't be derived from the
    // other.
    static constexpr const char* TILE_FOUR_COLORS_HIT = "Game/Tiles/FourColor/TileFourColorsHit";

    // Map.
    static constexpr const char* MAP_FIX_FLOOR = "Map/MapChangeFloor";
    static constexpr const char* MAP_HOTEL_SIGN_FALLS = "Map/MapHotelSignFalls";
    // The FIX names don't follow their values: the floor has "Change", the fountain "Fixed", and
    // the benches, flowers and sign have "New".
    static constexpr const char* MAP_FIX_BENCHES = "Map/MapNewBenches";
    static constexpr const char* MAP_FIX_FOUNTAIN = "Map/MapFountainFixed";
    static constexpr const char* MAP_FIX_FLOWERS = "Map/MapNewFlowers";
    // The new sign; the fall of the old one is MAP_HOTEL_SIGN_FALLS.
    static constexpr const char* MAP_FIX_HOTEL_SIGN = "Map/MapNewSign";
    static constexpr const char* MAP_ODALIE_CLAPS = "Map/MapOdalieClaps";
    static constexpr const char* MAP_BUILDING = "Map/MapBuilding";

    // Interface.
    static constexpr const char* UI_TASK_COMPLETE_ITEM = "UI/UITaskCompleteItem";
    static constexpr const char* UI_TASK_COMPLETE_BAR = "UI/UITaskCompleteBar";
    static constexpr const char* UI_NEW_TASK = "UI/UINewTask";
    static constexpr const char* UI_TASK_PANEL_STAR_ANIMATION = "UI/UITaskPanelStarAnimation";
    static constexpr const char* UI_BUTTON_CLOSE = "UI/UIButtonClose";
    // From here on some values begin with "Ui" and others with "UI". String comparison tells the
    // two apart, so copy the case exactly.
    static constexpr const char* UI_BUTTON_CLICK = "UI/UiButtonClick";
    static constexpr const char* UI_DIALOGUE_BUBBLE_IN = "UI/UiDialogueBubbleIn";
    static constexpr const char* UI_DIALOGUE_BUBBLE_OUT = "UI/UiDialogueBubbleOut";
    // A pattern and not yet a name: {0} has to be filled in before it is played, for example with
    // Engine::Format, which makes "UI/UiCharacterForeground2" out of it for 2.
    static constexpr const char* UI_CHARACTER_FOREGROUND = "UI/UiCharacterForeground{0}";
    static constexpr const char* UI_CUSTOMIZABLE_ITEM_SELECTOR = "UI/UICustomizableItemSelector";
    static constexpr const char* UI_LONG_PRESS = "UI/UILongPress";
    static constexpr const char* UI_LONG_PRESS_CANCEL = "UI/UILongPressCancel";

    // Mini-games.
    static constexpr const char* ANSWERING_MACHINE_ON = "MiniGames/PhoneMiniGame/AnsweringMachineOn";
    // On and Off are two independent events. SoundManager posts what it is given and does not
    // remember what is running, so the caller has to send the second one.
    static constexpr const char* ANSWERING_MACHINE_OFF = "MiniGames/PhoneMiniGame/AnsweringMachineOff";
    static constexpr const char* WINDOW_CLEAN = "MiniGames/CleanTheWindow/WindowClean";
    static constexpr const char* DRAG_PAPER = "MiniGames/NewsPaperStack/DragPaper";
    static constexpr const char* DRAG_LEAVES = "MiniGames/RakeTheLeaves/DragLeaves";
    static constexpr const char* PIPE_LEAK_START = "MiniGames/FixTheFountain/PipeLeakStart";
    static constexpr const char* PIPE_LEAK_STOP = "MiniGames/FixTheFountain/PipeLeakStop";
    // Begins with "Map" like several names below, but belongs to a mini-game and not to the "Map"
    // group.
    static constexpr const char* MAP_OPEN_DRAWER = "MiniGames/TVMiniGame/MapOpenDrawer";
    static constexpr const char* MAP_HOE_ON = "MiniGames/RemoveTheWasps/MapHoeOn";
    static constexpr const char* MAP_HOE_OFF = "MiniGames/RemoveTheWasps/MapHoeOff";
    static constexpr const char* MAP_WASPS_ON = "MiniGames/RemoveTheWasps/MapWaspsOn";
    static constexpr const char* MAP_WASPS_OFF = "MiniGames/RemoveTheWasps/MapWaspsOff";
    static constexpr const char* MAP_BUSH_MOVEMENT = "MiniGames/BabyPig/MapBushMovement";
    // A longer name than MAP_BUSH_MOVEMENT and a separate event, not an addition that is played
    // along with it.
    static constexpr const char* MAP_BUSH_MOVEMENT_OINK = "MiniGames/BabyPig/MapBushMovementOink";
    static constexpr const char* MAP_BUSH_CLICK_OINK = "MiniGames/BabyPig/MapBushClickOink";
    static constexpr const char* MAP_REMOVE_LEAVES = "MiniGames/BabyPig/MapRemoveLeaves";
    static constexpr const char* MAP_PIGGY_REVEAL = "MiniGames/BabyPig/MapPiggyReveal";
    static constexpr const char* MAP_REMOVE_PAPER = "MiniGames/GiftMiniGame/MapRemovePaper";
    static constexpr const char* MAP_OPEN_BOX = "MiniGames/GiftMiniGame/MapOpenBox";
    static constexpr const char* DARK_GAME_BEGINS = "MiniGames/FindChest/DarkGameBegins";
    static constexpr const char* DARK_GAME_FIND = "MiniGames/FindChest/DarkGameFind";
    static constexpr const char* DARK_GAME_ENDS = "MiniGames/FindChest/DarkGameEnds";
    // The key's sounds have the folder OpenChest, the dark game's before them FindChest.
    static constexpr const char* KEY_TRY = "MiniGames/OpenChest/KeyTry";
    static constexpr const char* KEY_SUCCESS = "MiniGames/OpenChest/KeySuccess";
};
