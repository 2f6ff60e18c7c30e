#pragma once

#include <optional>

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::Finder {

// Says which tiles belong together, when a row of them is a match, and what happens to it.
class MatchRuleBase : public Engine::Component {
public:
    // When everything the match does is over; its tiles are gone by then, but can still be read.
    static inline Engine::Event<MatchRuleBase*, const TileList&> OnMatchRuleRaised;

    bool active = true;
    Engine::Ref<Data::MatchRuleSet> matchRulesSet;
    int MinTiles = 3;

    void OnStart() override;
    void OnDisable() override;

    virtual void Init(bool forceInit);
    virtual bool CheckRuleEnabled() { return active; }
    virtual bool IsMatchWith(DefaultTile* TileA, DefaultTile* TileB);
    // May shorten or replace the list, even when it answers false; later rules see what it left.
    virtual bool RuleCompleted(TileList& tilesList);
    virtual void RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool destroyTileList);
    virtual void RaiseMatchRuleEvent(const TileList& tileList);
    virtual void InitWith(MatchRuleBase* other);
    virtual void PlayMatchSound(const TileList& tileList);

    Data::MatchRuleSet* MatchRulesSet() const;
    void SetMatchRulesSet(Data::MatchRuleSet* value);
    static bool AreNormalTiles(const TileList& tilesList);
    Engine::Routine AsyncTileDestroy(TileList tileList, Engine::Action OnFinish);

protected:
    // What the level allows on the board that is being played.
    static bool AreCombosEnabled();
    // A new tile from the board's catalogue, or none.
    static DefaultTile* MakeTile(TileType type);
    // Makes it part of the board, in this colour if one is given.
    static void PutNewTileOn(Match3BoardPiece* piece, DefaultTile* tile, bool playSpawnAnimation,
                             std::optional<TileColorType> color = {});

    bool initialized = false;

private:
    BOOST_DESCRIBE_CLASS(MatchRuleBase, (Engine::Component), (active, matchRulesSet, MinTiles), (), ())
};

}  // namespace Gemvale::Core::Finder
