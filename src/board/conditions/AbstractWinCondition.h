#pragma once

#include <functional>

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data::Condition {

using ConditionChecked = Engine::Event<>;

// Tells the display of goals what has changed.
class AbstractWinConditionUpdateInfo {
public:
    virtual ~AbstractWinConditionUpdateInfo() = default;

    Engine::Ref<AbstractWinCondition> winCondition;
};

// Something flies to the goal's display, which then counts on.
class FlyToObjectiveWinConditionUpdateInfo : public AbstractWinConditionUpdateInfo {
public:
    Engine::Ref<Engine::SceneObject> flyTransform;  // may be about to go: copy what is needed at once
    Engine::Ref<Engine::Sprite> shadowSprite;
    int objectivesUpdated = 0;

    virtual bool ShouldFlyObjective() const { return bool(flyTransform); }
};

// An item of the display that shows one goal.
class IObjectiveDisplayerItem {
public:
    virtual ~IObjectiveDisplayerItem() = default;
    virtual void Configure(Engine::Object* objectiveDisplayer, AbstractWinCondition* winCondition,
                           Engine::Sprite* thumbnail) = 0;
};

// The goal of a board. It listens to what happens to the elements, counts, and tells when it is reached.
class AbstractWinCondition : public Engine::Component {
public:
    static inline Engine::Event<AbstractWinCondition*> OnConditionUpdatedStatic;
    Engine::Event<AbstractWinCondition*, AbstractWinConditionUpdateInfo*> OnConditionUpdated;
    ConditionChecked OnWinChecked;

    bool isCombined = false;  // part of a combined goal
    bool isOptional = false;  // never ends a level
    bool isCompleted = false;
    std::string typeDescription;
    int CachedRemainingPlayAmount = 0;  // for a caller to note the moves or seconds that were left

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    bool IsPaused() const { return paused; }
    BoardData* Board() const;
    void SetBoard(BoardData* value);
    Data::WinConditionSet* WinConditionsSet() const;
    void SetWinConditionsSet(Data::WinConditionSet* value);

    virtual void HandleOnTileHitted(Match3BoardPiece* /*piece*/, DefaultTile* /*tile*/) {}
    virtual void HandleOnTileDetached(Match3BoardPiece* /*piece*/, DefaultTile* /*tile*/) {}
    virtual void HandleOnTileDestroyed(Match3BoardElement* /*tile*/) {}
    virtual void InitComponent();
    // How much of the goal is reached, from 0 to 1.
    virtual float CalculateObjectiveProgress() { return 0; }
    // Before each check, for a goal that grows during play.
    virtual void UpdateMinimumWinRequirement() {}
    virtual bool Check() = 0;
    virtual void Pause(bool pause) { paused = pause; }
    virtual std::string GetWinString() { return "Congratulations!"; }
    virtual std::string GetLoseReason() { return {}; }
    virtual std::string GetObjectiveString() { return {}; }
    virtual std::string GetShortObjectiveString(AbstractLoseCondition* /*loseConditions*/) { return {}; }
    virtual std::string GetCurrentStatusString();
    virtual std::string GetLevelType(AbstractLoseCondition* loseConditions) = 0;
    virtual std::string GetWinCondTypeDescription();
    virtual int GetObjectivesLeft() { return 0; }
    // Whether tiles of this kind belong to the goal; gives the goal, or the part of it, that wants them.
    virtual bool ContainsTileOf(Types::TileType tileType, TileColorType tileColor, AbstractWinCondition*& winCondition);
    virtual Match3BoardElement* GetConditionTile() { return nullptr; }
    virtual ElementList GetConditionTiles() { return {}; }
    virtual std::vector<TileColorType> GetWinConditionColors();
    virtual int GetTileColorGroup() { return -1; }
    virtual void CheckWin();
    virtual void SetObjective(int objective);
    // Takes over a template's settings and children.
    virtual void InitWith(AbstractWinCondition* other);
    virtual void ConfigureDisplayer(Engine::Object* objectiveDisplayer, IObjectiveDisplayerItem* item);
    virtual Engine::Sprite* GetDisplayerThumbnail() { return nullptr; }
    virtual Match3BoardElement* GetRandomElementTarget() { return nullptr; }
    virtual Match3BoardElement* GetBestElementTarget() { return nullptr; }
    virtual void ConfigureDestroyNumber() {}

    void InstanceOnStartGame();
    void SubscribeEvents();
    void UnsubscribeEvents();
    void RaiseOnWinChecked();
    void RaiseOnConditionUpdatedStatic();
    void RaiseOnConditionUpdated(AbstractWinConditionUpdateInfo* info);
    // How many the goal asks for, when that was tuned for this level. Those of its later boards stay.
    int GetTweaksDestroyNumber(int _defaultNumber);

protected:
    static float Share(float part, float whole) { return whole == 0 ? 0 : part / whole; }
    // Tells the display that so many fewer are left, with nothing flying to it.
    void CountDownDisplay(int count);
    // The events are those of every board; elements of others don't count.
    bool IsOnOwnBoard(const Match3BoardElement* element) const;
    BoardDataProvider* Provider() const;
    // A tile that is only shown, and never stands on a cell.
    DefaultTile* MakeConditionTile(Types::TileType tileType, TileColorType tileColor) const;
    // The picture of its condition tile, which may not have a view yet.
    Engine::Sprite* ThumbnailOfConditionTile();
    // The tile of a cell in play that suits, chosen by chance; cells that somebody holds are left alone.
    DefaultTile* GetRandomTile(const std::function<bool(Match3BoardPiece*, DefaultTile*)>& suits) const;

    bool paused = true;
    bool hasGameStarted = false;
    bool isSubscribed = false;
    Engine::Ref<Data::WinConditionSet> winConditionsSet;
    mutable Engine::Ref<BoardData> boardData;

private:
    void OnAnyTileHitted(Match3BoardPiece* piece, DefaultTile* tile);
    void OnAnyTileDetached(Match3BoardPiece* piece, DefaultTile* tile);
    void OnAnyElementDestroyed(Match3BoardElement* element);

    BOOST_DESCRIBE_CLASS(AbstractWinCondition, (Engine::Component),
                         (WinConditionsSet, SetWinConditionsSet, isCombined, isOptional, isCompleted, typeDescription),
                         (winConditionsSet), ())
};

}  // namespace Gemvale::Core::Data::Condition
