#pragma once

#include "board/level/StabilityHold.h"
#include "engine/objects/Component.h"
#include "matching/finder/MatchData.h"

namespace Gemvale::Core::Finder {

// Finds matches and has their rules destroy them. Whenever the board is stable it searches all of it again, so that
// cascades run until nothing is found.
class AbstractMatchesFinder : public Engine::Component {
public:
    static inline Engine::Event<AbstractMatchesFinder*> OnBoardMatchesFound;
    static inline Engine::Event<> OnDestroyLastFoundMatches;
    static inline Engine::Event<> OnCascadeBegun;

    Engine::Ref<Data::MatchRuleSet> matchRulesSet;
    std::vector<Engine::Ref<MatchRuleBase>> rules;  // the first has the highest priority
    MatchList matchAdvancedData;                    // what the last search found; searches and rules change it

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    BoardData* Board() const;
    void SetBoard(BoardData* value);
    Data::MatchRuleSet* MatchRulesSet() const;
    void SetMatchRulesSet(Data::MatchRuleSet* value);
    int MinTiles() const { return minTiles; }

    virtual bool FindMatches() = 0;
    // What they give is overwritten by the next search: copy what you keep.
    virtual const MatchList& FindMatchesFromTile(DefaultTile* tile) = 0;
    virtual const MatchList& FindMatchesFromTiles(const TileList& pieces, bool enableSpecials) = 0;
    virtual bool FindSpecialMatches(const TileList& pieces) = 0;
    virtual void UpdateMatchCount(const TileList& newMatches) = 0;
    virtual std::shared_ptr<MatchData> CollectNewFoundMatch(const TileList& matchedTiles, MatchRuleBase* rule);
    virtual bool MatchesFound() const { return !matchAdvancedData.empty(); }
    virtual void DestroyAllMatches(bool avoidSpecials);
    // What matches from now on is the doing of a new move, and doesn't count as a cascade without end. Where one had to
    // be cut short, cascades stay off unless they are wanted back.
    void BeginCascade(bool evenAfterCut = false);
    virtual void DestroySpecialMatches() { DestroyAllMatches(false); }
    virtual void InitWith(AbstractMatchesFinder* other);
    virtual void RaiseOnBoardMatchesFound();

protected:
    void HandleOnBoardStartedSetup(Match3BoardRenderer* renderer);
    void HandleOnStableBoard();
    static Engine::Routine ReleaseOnNextStep(StabilityHold busy);

    Engine::Ref<BoardData> boardData;
    int minTiles = 3;

private:
    bool CutsCascadeShort();

    static constexpr int MostCascadeRounds = 100;
    int cascadeRounds = 0;  // since the player's last swap

    BOOST_DESCRIBE_CLASS(AbstractMatchesFinder, (Engine::Component), (matchRulesSet, rules), (), ())
};

}  // namespace Gemvale::Core::Finder
