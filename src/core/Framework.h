/*
 * Declares the framework's classes by name alone, so that pointers, references and aliases to them
 * can be written without their headers. BoardCoord.h and Enumerations.h are included in full,
 * which makes coordinates and enum values usable by value. The using directives near the end open
 * the nested namespaces to Gemvale::Core, so a name declared in two of them becomes ambiguous when
 * written bare. Code that derives from a class, calls its members or needs its size must still
 * include that class's header.
 */
#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <string>
#include <vector>

#include "core/BoardCoord.h"
#include "core/Enumerations.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Event.h"
#include "engine/objects/Object.h"

// Names every class of the match-3 framework, so that a header includes only what it derives from or holds by value.
// Inside Gemvale::Core they are all written without their namespace.

namespace Engine {
// A declaration has to repeat the namespace of the definition exactly. In a different one it would
// introduce a second class that is never defined, and its users would fail on an incomplete type
// or an ambiguous name.
class Camera;
class ClassInfo;
class ClipPlayer;
class Collider;
class Component;
class Curve;
class KinematicBody;
class Routine;
class RoutineHandle;
class SceneObject;
class Sprite;
class SpriteRenderer;
class StateMachine;
class TextAsset;
class WorldText;
// The keyword should agree with the definition; the language accepts either, but some compilers
// warn about a mismatch.
struct PointerData;
}  // namespace Engine

// These stand in the global namespace. Code in Gemvale::Core still reaches them bare, as long as
// no nearer scope declares the same name and hides them.
class BoardCoordRef;
class BoardCoordRefPriority;
class CorvidGestureRecognizer;
class TileLayer;

namespace Match3Engine {
// No using directive opens this namespace, so Gemvale::Core has to write
// Match3Engine::LockCounter.
class LockCounter;
}

namespace Gemvale::Sounds {
class SoundEventDispatcher;
}

namespace Gemvale::Core {

class BoardAnimations;
class Debug;
class GameManager;
class LockChecker;
class Match3BoardGameLogic;
class StabilityChecker;

namespace Data {
// This reopens the namespace that already holds BoardCoord and the property enums from the two
// included headers.
class BaseSet;
class BoardConfiguration;
class BoardData;
class BoardDataProvider;
class BoardPieceSet;
class BorderManager;
class BorderSet;
class ColorProbabilityOrder;
// A different type from LevelConfig below, although both can be written bare in Gemvale::Core.
class ConfigLevel;
class DataController;
class DynamicDifficultyController;
class DynamicDiffucultyData;
class EmptySet;
class ExtraMovesWinExtraAction;
class FinalPartyWinExtraAction;
class IRuleEntryProperties;
class LevelConfig;
class LevelData;
class LevelLoader;
class LevelManager;
class LevelTilesData;
class Levels;
class LoseConditionSet;
class Match3BoardRenderer;
class Match3ElementBorder;
class Match3Globals;
class MatchRuleSet;
class MoveDefinition;
class ObjectiveDestroyerRuleSet;
class PowerUpsSet;
class ProbabilisticBoardController;
class PropertiesData;
class PropertyData;
class RendererMoveDefinition;
class RuleEntry;
class RuleEntryProperties;
class RuleEntryPropertiesProvider;
class TileSet;
class TileSpawnRule;
class TileSpawnerBehaviour;
class WallConfigData;
class WallData;
class WallsControllerConfiguration;
class WinConditionSet;
class WinExtraAction;

namespace Condition {
// A declaration says nothing about base classes. Turning a pointer to one of these conditions into
// a pointer to its base needs the full header, and a C-style cast used instead would compile
// without adjusting the address.
class AbstractLoseCondition;
class AbstractWinCondition;
class AbstractWinConditionUpdateInfo;
class IObjectiveDisplayerItem;
class CombinedWinCondition;
class DestroyBoardPieceLayerWinCondition;
class DestroyTileLayerWinCondition;
class DestroyTilePrefabWinCondition;
class DestroyTileWinCondition;
class DropTileWinCondition;
class FlyToObjectiveWinConditionUpdateInfo;
class HitBoardPieceWinCondition;
class HitWinCondition;
class MoveLoseCondition;
class RemoveTilePrefabWinCondition;
class RemoveTileWinCondition;
class RescueLoseCondition;
class RescueWinCondition;
class ScoreWinCondition;
class TimeLoseCondition;
}  // namespace Condition
}  // namespace Data

namespace BoardElement {
class BombTile;
class BorderBoardPiece;
class BoxTile;
class ComboTileBase;
class DefaultBoardPiece;
class DefaultTile;
class DestroyLineTile;
class DestroyTargetTile;
class DestroyTilesByColor;
class EmptyBoardPiece;
class IDropeable;
class JailBlockerBoardPiece;
class LayeredBoardPiece;
class LayeredTile;
class Match3BoardElement;
class Match3BoardPiece;
class RainbowColorTile;
class RescueTile;
class SizedTile;
class SizedTileSlave;

namespace Effect {
// Effect lies inside BoardElement and has a using directive of its own, so its classes too are
// written without either namespace.
class AbstractDestroyElementEffect;
class BaseDestroyElementEffect;
class CrossDestroyElementEffect;
class DestroyByColorElementEffect;
class InstanceEffectsElementEffect;
class LineDestroyElementEffect;
class SpawnByColorElementEffect;
class SpawnEffectForTile;
class SquareDestroyElementEffect;
class TargetDestroyElementEffect;
class TargetDropElementEffect;
class TargetTravellerElementEffect;
}  // namespace Effect
}  // namespace BoardElement

namespace BoardComponent {
class BoardElementComponent;
class ColorTrailEffectView;
class CrossEffectView;
class DestroyTilePowerUpView;
class LayerBoardPieceView;
class LineEffectView;
class Match3BoardPieceWall;
class Match3BoardPieceWallView;
class Move;
class MoveByController;
class PowerUpView;
class Score;
class Sound;
class StrechyEffectView;
class StrechyLayerTileView;
class StrechyTileView;
class TestPieceView;
class TravellerEffectView;
class View;
class WallDirectionRenderer;
}  // namespace BoardComponent

namespace Finder {
class AbstractMatchesFinder;
// Not to be confused with AnimatedBoardShuffleController in Controller; the two are separate
// types.
class AnimBoardShuffleController;
class BoardShuffleController;
class ColorIslandMatchesFinder;
class ComboMatchRuleTilesCombined;
class ComboTilesResult;
class HintsController;
class MatchData;
class MatchRuleBase;
class MatchRuleByColor;
class MatchRuleComboBase;
class MatchRuleCross;
class MatchRuleIsland;
class MatchRuleIslandLineCombo;
class MatchRuleL;
class MatchRuleLineCombo;
class MatchRulePoints;
class MatchRuleSpecial;
class MatchRuleSquare;
class MatchesFinderByTiles;
class MatchesUndoer;
class PossibleMatchData;
class PossibleMatchesController;
class ShuffleInfo;
class SpecialTilesMatchRule;
}  // namespace Finder

namespace Controller {
class AbstractBoardController;
// None of these may be deleted where only this header is known, because the compiler cannot see
// the destructor. An owner that destroys one needs the full class.
class AbstractController;
class AbstractObjectiveDestroyerRule;
class AnimatedBoardShuffleController;
class BoardPieceObjectiveDestroyerRule;
class BoardPiecesBoardController;
class ControllerManager;
class CustomTilesObjectiveDestroyerBoardController;
class CustomTilesObjectiveDestroyerRule;
class DropTileObjectiveDestroyerRule;
class EffectsController;
class FinalPartyController;
class FinalPartySpawnComboTraveller;
class MoveController;
class MultiboardController;
class ObjectiveDestroyerController;
class PowerUpsController;
class RandomObjectiveDestroyerRule;
class SpawnTilesBoardController;
class SpawnTilesBoardControllerBehaviour;
class TestBoardController;
class TileObjectiveDestroyerRule;
class TileSpawnConfiguration;
class WallsController;
}  // namespace Controller

namespace Input {
class AbstractTileInput;
class TileSwitchInput;
class TileTapInput;
}  // namespace Input

namespace PowerUps {
class AbstractPowerUp;
class AbstractTouchablePowerUp;
class BasicPowerUp;
class DestroyColorEffectPowerUp;
class DestroyTilePowerUp;
class InstanceEffectPowerUp;
class InstanceTilesPowerUp;
class PowerUpTileInfo;
class PowerUpsProvider;
}  // namespace PowerUps

namespace Utils {
class BoardCameraController;
class CameraSize;
class FlyToTarget;
class FlyToTargetConfiguration;
class GemvaleTools;
class Persistent;
class VZ3BackgroundCamera;
class VZ3GameCameraConfig;
class VZ3GameCameraOrientationListener;
class VZ3OrientationManager;
// The template parameters must match those of the definition, and a default argument could be
// given in only one of the two places.
template <class T>
class PersistentSingleton;
// Inside Gemvale::Core the bare name means this template. The one in Corvidworks::Core::Utils
// shares the name and has to be written with its namespace.
template <class T>
class Singleton;
}  // namespace Utils

using namespace Types;
using namespace Data;
using namespace Data::Condition;
using namespace BoardElement;
using namespace BoardElement::Effect;
using namespace BoardComponent;
using namespace Finder;
using namespace Controller;
using namespace Input;
using namespace PowerUps;
using namespace Utils;

// Lists of what stands on the board are always of references: much of it is gone before a list has been worked through.
using ElementList = std::vector<Engine::Ref<Match3BoardElement>>;
using TileList = std::vector<Engine::Ref<DefaultTile>>;
using BoardPieceList = std::vector<Engine::Ref<Match3BoardPiece>>;

}  // namespace Gemvale::Core
