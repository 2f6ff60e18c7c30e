#pragma once

#include "matching/AbstractController.h"
#include "matching/finder/MatchData.h"

namespace Gemvale::Core::Finder {

// Knows whether the player still has a move, and which one to suggest. Every question searches the board anew.
class PossibleMatchesController : public AbstractController {
public:
    // Chooses one of the moves.
    class MatchDataPonderator {
    public:
        virtual ~MatchDataPonderator() = default;
        virtual PossibleMatchList GetPonderatedMatches(const PossibleMatchList& matches) { return matches; }
        virtual std::shared_ptr<PossibleMatchData> GetBestMatch(const PossibleMatchList& matches);
    };
    // The one furthest up, of these the one furthest left.
    class FirstMatchPonderator : public MatchDataPonderator {};
    class RandomMatchPonderator : public MatchDataPonderator {
    public:
        std::shared_ptr<PossibleMatchData> GetBestMatch(const PossibleMatchList& matches) override;
    };
    // The least that the player could do: plain tiles before special ones, then few before many.
    class BestMatchPonderator : public MatchDataPonderator {
    public:
        PossibleMatchList GetPonderatedMatches(const PossibleMatchList& matches) override;
    };

    Engine::Ref<MatchesFinderByTiles> matchesFinder;
    PossibleMatchList matchesData;  // at most one a tile, in board order

    void InitializeController() override;
    void Clean() override;

    virtual bool HasPossibleMatches();
    virtual const PossibleMatchList& FindPossibleMatches();
    virtual void FilterMatches(PossibleMatchData& possibleMatch);
    virtual std::shared_ptr<PossibleMatchData> GetFirstPossibleMatch();
    virtual std::shared_ptr<PossibleMatchData> GetRandomPossibleMatch();
    virtual std::shared_ptr<PossibleMatchData> GetBestPossibleMatch();
    virtual std::shared_ptr<PossibleMatchData> GetPossibleMatchFromPonderator(MatchDataPonderator* ponderator);
    virtual std::shared_ptr<PossibleMatchData> GetPossibleMatchFromPonderator(MatchDataPonderator* ponderator,
                                                                              const PossibleMatchList& matches);

private:
    BOOST_DESCRIBE_CLASS(PossibleMatchesController, (AbstractController), (), (), ())
};

}  // namespace Gemvale::Core::Finder
