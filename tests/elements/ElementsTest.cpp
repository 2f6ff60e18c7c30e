// What stands on a board: how it is hit and destroyed, and how tiles fall.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "TestBoard.h"
#include "elements/LayeredBoardPiece.h"
#include "elements/View.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "elements/views/LayerViews.h"
#include "elements/views/StrechyTileView.h"
#include "engine/animation/StateMachine.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/WorldText.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"

namespace Gemvale::Core {
namespace {

// Shows a destruction until it is told to end.
class PatientView : public View {
public:
    // Gives the notice that an element's Destroy waits for, so a test decides when it comes and
    // may send it twice.
    void End() { RaiseOnDestroyViewFinished(); }

    BOOST_DESCRIBE_CLASS(PatientView, (View), (), (), ())
};
REGISTER_CLASS(PatientView)

class Elements : public TestBoard {
protected:
    // The base prepares the board first; then two named cell templates are added. A test uses one
    // by writing its name into cells before Play.
    void SetUp() override {
        TestBoard::SetUp();
        AddCellTemplate<JailBlockerBoardPiece>("Jail", BoardPieceType::JAIL)->SetHealth(3);
        // Tiles fall across this cell but none rests in it. In a starting picture it is written as
        // _, and Picture() shows it as a dot.
        AddCellTemplate<DefaultBoardPiece>("OpenHole", BoardPieceType::EMPTY)->SetIsEmpty(true);
    }
    // All tiles stand exactly on the cells that they belong to.
    void ExpectAtRest() {
        // Positions are compared without tolerance, so a tile that stops just short of its cell
        // fails. The link is checked from both sides: the cell names the tile, and the tile has to
        // name the same cell.
        Board()->ApplyActionToAll([](Match3BoardPiece* cell) {
            const DefaultTile* tile = cell->Tile();
            if (!tile) return;
            EXPECT_EQ(tile->BoardPiece(), cell);
            EXPECT_EQ(tile->WorldPosition(), cell->Host()->Position());
            EXPECT_TRUE(tile->activeForMatch && !tile->IsMoving() && !tile->IsFalling());
        });
    }
};

TEST_F(Elements, AnElementGoesWithItsLastHealth) {
    Play("R");
    DefaultTile* tile = Tile(0, 0);
    tile->SetHealth(3);
    int finished = 0, started = 0;
    // The event is shared by all elements; passing the tile as the first argument limits this
    // handler to its destruction.
    Match3BoardElement::OnStartElementDestroy.Add(tile, [&](Match3BoardElement*) { started++; });
    for (int hit = 1; hit <= 3; hit++) {
        // With health 3, the first two hits return false and the third returns true. The callback
        // answers every hit, also one that only costs health, so finished counts 1, 2, 3 while
        // started stays 0 until the last.
        EXPECT_EQ(tile->Destroy(nullptr, true, true, [&] { finished++; }), hit == 3);
        EXPECT_EQ(finished, hit);
        EXPECT_EQ(started, hit == 3);
    }
    // The object is only marked to go, so the raw pointer can still be read here, while the cell
    // has already let go of the tile.
    EXPECT_TRUE(tile->Host()->IsDoomed());
    EXPECT_FALSE(Tile(0, 0));
}

TEST_F(Elements, LocksAndOwnersProtectFromDestruction) {
    Play("R G");
    DefaultTile* tile = Tile(0, 0);
    DefaultTile* other = Tile(0, 1);
    // A lock on a tile also counts for its cell, and it refuses even the one who set it.
    tile->Lock(other);
    EXPECT_TRUE(Cell(0, 0)->IsLocked());
    EXPECT_FALSE(tile->Destroy(other));
    tile->Unlock(other);
    // Two parties retain the tile in turn. The later one, the tile itself, is refused and loses it
    // no health; the earlier one, other, gets through.
    tile->Retain(other, false);
    tile->Retain(tile, false);
    EXPECT_FALSE(tile->Destroy(tile));
    EXPECT_EQ(tile->Health(), 1);
    EXPECT_TRUE(tile->Destroy(other));
}

// Whatever ends an element, who waits for its destruction hears of it once, and nothing stays locked.
TEST_F(Elements, ADestructionIsAnsweredOnce) {
    Play("R G B");
    enum End { ByView, Removed, SceneCloses };
    // The value of end is also the column, so each way of ending has its own tile: R, G, then B.
    // SceneCloses has to come last because it ends the game that the other rounds need.
    for (const End end : {ByView, Removed, SceneCloses}) {
        DefaultTile* tile = Tile(0, end);
        auto* view = Engine::NewObject("View", tile->Host())->AddComponent<PatientView>();
        tile->view = view;
        int finished = 0;
        // The view has not given its notice yet, so Destroy reports success while the callback is
        // still owed.
        EXPECT_TRUE(tile->Destroy(nullptr, true, true, [&] { finished++; }));
        EXPECT_TRUE(tile->Destroy(nullptr)) << "a second one changes nothing";
        EXPECT_EQ(finished, 0);
        // This lock is never undone by the test. The end of the tile has to clear it, or the board
        // would count as locked for good.
        tile->Lock(tile);
        if (end == ByView) {
            view->End();
            // A repeated notice must not bring a second answer.
            view->End();
        }
        if (end == Removed) Engine::DestroyNow(tile->Host());
        // After the game has ended there is no board left to ask, so this round checks just the
        // callback.
        if (end == SceneCloses) {
            Engine::Game::End();
        } else {
            Engine::Game::Frames(1);
            EXPECT_FALSE(LockChecker::Instance()->IsLocked());
            EXPECT_FALSE(Cell(0, end)->IsLocked() || Tile(0, end));
        }
        // The callback holds finished by reference and the variable ends with this round, so the
        // answer has to have come by now.
        EXPECT_EQ(finished, 1);
    }
}

// One case of falling. Rows of a picture are parted by line breaks and cells by spaces;
// coordinates are row first, then column.
struct Fall {
    const char* what;
    std::string before;
    std::vector<BoardCoord> openHoles;
    std::vector<BoardCoord> destroyed;
    std::string after;
    std::string ways = "";  // an arrow for each cell; else all fall down

    // Lets the test framework name a failing case by its description instead of printing its
    // bytes.
    friend void PrintTo(const Fall& fall, std::ostream* out) { *out << fall.what; }
};
class Falls : public Elements, public testing::WithParamInterface<Fall> {};

TEST_P(Falls, EndOnTheirCells) {
    // Templates are chosen per cell before Play builds the board; later changes would come too
    // late.
    for (const BoardCoord hole : GetParam().openHoles) cells[hole] = "OpenHole";
    prepare = [ways = GetParam().ways](BoardData* board) {
        // The index of an arrow in this string is cast to TileMoveDirection, so the order of the
        // characters has to follow that enum.
        static const std::string arrows = "<^>v";
        std::size_t at = 0;
        for (const char way : ways) {
            if (const std::size_t direction = arrows.find(way); direction != std::string::npos) {
                // Only arrows advance the count; spaces and line breaks are skipped. In "> v\n^ <"
                // on two columns the third arrow has number 2 and so belongs to row 1, column 0.
                const int cell = int(at++);
                board->At(cell / board->NumColumns(), cell % board->NumColumns())->GravityDirection =
                    TileMoveDirection(direction);
            }
        }
    };
    Play(GetParam().before);
    int rests = 0;
    // Added after Play, so the start of the level is not counted. Exactly one report is expected:
    // the board must not call itself stable between two stages of a fall.
    StabilityChecker::Instance()->OnStableBoard.Add(logic, [&] { rests++; });
    // No frame passes between these calls, so every coordinate still refers to the starting
    // picture.
    for (const BoardCoord place : GetParam().destroyed) Tile(place.row, place.col)->Destroy(nullptr);
    Rest();
    EXPECT_EQ(Picture(), GetParam().after);
    EXPECT_EQ(rests, 1);
    ExpectAtRest();
}

// In the circle case Y at (1,1) goes, G drops into its place, R moves right and B moves up. The
// gap ends at (1,0), where the arrow under G points, yet the tiles stop after one step instead of
// chasing it round.
INSTANTIATE_TEST_SUITE_P(
    Elements, Falls,
    testing::Values(
        Fall{"a column follows its lowest tile", "R\nG\nB\nY", {}, {{3, 0}}, "_\nR\nG\nB"},
        Fall{"several gaps close", "R\nG\nB\nY\nO", {}, {{4, 0}, {2, 0}}, "_\n_\nR\nG\nY"},
        Fall{"over an open hole, not over a closed one", "R G\n_ .\nB Y", {{1, 0}}, {{2, 0}, {2, 1}}, "_ G\n. .\nR _"},
        Fall{"straight before aside", "R .\nG B", {}, {{1, 0}, {1, 1}}, "_ .\nR _"},
        Fall{"to the right before the left", ". R .\nG B Y", {}, {{1, 0}, {1, 2}}, ". _ .\n_ B R"},
        Fall{"else to the left", ". R .\nG B Y", {}, {{1, 0}}, ". _ .\nR B Y"},
        Fall{"not aside where another comes straight", "R . G\nB . Y\nO P K", {}, {{2, 2}}, "R . _\nB . G\nO P Y"},
        Fall{"not in a circle for ever", "R G\nB Y", {}, {{1, 1}}, "B R\n_ G", "> v\n^ <"},
        Fall{"not to and fro", "Y O B\nG R P", {}, {{0, 0}, {0, 1}, {1, 2}}, "_ _ _\nG R B", "v v v\nv < v"}));

TEST_F(Elements, AFallingColumnKeepsItsDistance) {
    Play("R\nG\nB\n_\n_\n_\n_\n_");
    // The level's first frames have let them begin already.
    const auto column = Board()->GetTilesByTileType(Types::TileType::NORMAL);
    // The list runs from the top row down, so index 2 is B, the lowest tile. The assertion ends
    // the test before the lambda below could read past a shorter list.
    ASSERT_EQ(column.size(), 3);
    const auto height = [&](int tile) { return column[tile]->WorldPosition().y; };
    Engine::Game::Frames(12);
    // Tiles of equal speed would keep their distance by themselves. With the lowest one slowed
    // down, those above have to adapt to it.
    column[2]->movement->speed = 0.1f;  // as if it had begun last
    // Runs until B is within 0.1 of the bottom cell, so the landing itself is left out. The
    // variable last holds the height before each frame, which shows whether B ever moves upward.
    for (float last = height(2); height(2) > Cell(7, 0)->Host()->Position().y + 0.1f; last = height(2)) {
        Engine::Game::Frame(1.0f / 144);
        ASSERT_LE(height(2), last);
        EXPECT_NEAR(height(0) - height(1), height(1) - height(2), 1e-3f);
    }
    Rest();
    ExpectAtRest();
}

TEST_F(Elements, ATileMayEndInMidFall) {
    Play("R\nG\n_\n_\n_");
    // The upper tile comes first in the list, so index 1 is G.
    const Engine::Ref<DefaultTile> lower = Board()->GetTilesByTileType(Types::TileType::NORMAL)[1];
    while (lower->BoardPiece()->BoardPosition().row < 3) Engine::Game::Frames(1);
    // A falling tile is passed on from cell to cell. Here G belongs to row 3 at the latest, still
    // above the bottom row 4, so the board cannot be stable. With G gone, R falls to the bottom
    // alone.
    EXPECT_FALSE(StabilityChecker::Instance()->IsStable());
    EXPECT_TRUE(lower->Destroy(nullptr));
    Rest();
    EXPECT_EQ(Picture(), "_\n_\n_\n_\nR");
}

TEST_F(Elements, AMatchTakesOneHealthFromABlockerBesideIt) {
    // A second board is set up after the first one, and the cells of both hear of it.
    Play(std::vector<std::string>(2, "R R G\nB Y R"));
    // Y stands under the middle of the coming match. With health 2 it survives one hit with 1
    // left; a cell that reacted once for each board would take both and destroy it.
    const Engine::Ref<DefaultTile> blocker = Tile(1, 1);
    blocker->SetHealth(2);
    blocker->destructionByNearMatchDestroyed = true;
    // R rises from (1,2) to (0,2) and completes R R R, while G comes down in its place.
    EXPECT_TRUE(Swap({1, 2}, TileMoveDirection::Top));
    Rest();
    EXPECT_EQ(Picture(), "_ _ _\nB Y G");
    EXPECT_EQ(blocker->Health(), 1);
}

TEST_F(Elements, SomeTilesGoWithTheirNeighbour) {
    using Type = Types::TileType;
    // Each case has its own row: column 0 holds the destructor, column 1 the tile it destroys,
    // column 2 the neighbour with the rule.
    const struct {
        Type destructor;
        Type rule;
        bool sameColour;
        bool destroyed;
    } cases[] = {
        {Type::SPECIAL_ROW, Type::SPECIAL_BOMB, false, false},
        {Type::SPECIAL_BOMB, Type::Count, false, false},
        {Type::SPECIAL_BOMB, Type::SPECIAL_BOMB, true, false},
        {Type::SPECIAL_BOMB, Type::SPECIAL_BOMB, false, true},
    };
    Play("R G B\nR G B\nG R O\nG R O");
    for (int row = 0; row < 4; row++) {
        DefaultTile* tile = Tile(row, 2);
        Tile(row, 0)->SetTileType(cases[row].destructor);
        // The neighbour differs in colour from the destroyed tile in every row, so the third case
        // fails on colour alone. Type::Count as the last field does not match the bomb, as the
        // second case shows; as the first field it does not stop the fourth.
        tile->destructionByNearTileDestroyedInfo.destructionInfos = {
            {Type::Count, cases[row].sameColour, cases[row].rule}};
        Tile(row, 1)->Destroy(Tile(row, 0));
        // Asked in the same frame, before any tile can fall and change who is beside whom.
        EXPECT_EQ(tile->IsDestroying(), cases[row].destroyed) << row;
    }
}

TEST_F(Elements, LayersGoOneByOneAndFreeTheCaptive) {
    cells[{0, 0}] = "Jail";
    Play("R G");
    auto* jail = static_cast<JailBlockerBoardPiece*>(Cell(0, 0));
    std::vector<int> lost;
    LayeredBoardPiece::OnBoardPieceLayerDestroyed.Add(jail, [&](Match3BoardPiece*, int left) { lost.push_back(left); });

    DefaultTile* captive = Tile(0, 0);
    EXPECT_FALSE(captive->IsUserMoveable() || captive->MoveEnabled() || captive->CanBeMovedOnReshuffle());
    captive->SetHealth(2);
    jail->Lock(Tile(0, 1));  // as a match does with the cells of its tiles
    // Tells the cell that its tile was hit by a match, without destroying the captive. This costs
    // the jail a layer, 3 to 2, although the jail is locked.
    jail->RaiseEventTileDestroyed(captive);
    EXPECT_EQ(lost, std::vector<int>{2}) << "the match's own lock protects nothing";
    jail->Unlock(Tile(0, 1));

    for (int hit = 0; hit < 2; hit++) jail->Destroy(Tile(0, 1));
    // From health 3 come two notices, with 2 and with 1 left. The blow after them raises none, and
    // the captive is free by then.
    EXPECT_EQ(lost, (std::vector<int>{2, 1})) << "the cell itself stays";
    EXPECT_TRUE(captive->IsUserMoveable() && captive->MoveEnabled() && captive->CanBeMovedOnReshuffle());
}

TEST_F(Elements, AJailWithoutLayersIsOpen) {
    // No health is set here, and a jail with its starting health counts as open: G leaves it for
    // row 2 and R comes to rest inside it.
    AddCellTemplate<JailBlockerBoardPiece>("OpenJail", BoardPieceType::JAIL);
    cells[{1, 0}] = "OpenJail";
    Play("R\nG\nB");
    Tile(2, 0)->Destroy(nullptr);
    Rest();
    EXPECT_EQ(Picture(), "_\nR\nG");
}

TEST_F(Elements, AMatchTakesLayersOnItsCellsAndBesideThemByColour) {
    // The templates are named after their colours, which is how the cells below refer to them.
    for (const TileColorType color : {TileColorType::Red, TileColorType::Blue}) {
        auto* cell = AddCellTemplate<LayeredBoardPiece>(Engine::NameOf(color), BoardPieceType::LAYER);
        cell->SetHealth(3);
        cell->DestroyLayerOnNearbyMatch = cell->CheckColorOnDestroy = true;
        cell->LayerColor = color;
    }
    cells = {{{0, 0}, "Blue"}, {{1, 0}, "Blue"}, {{1, 1}, "Red"}};
    Play("R R G\nB Y R");
    EXPECT_TRUE(Swap({1, 2}, TileMoveDirection::Top));
    Rest();
    // The match of three reds covers (0,0), so that cell loses a layer though it is blue. The two
    // cells in row 1 lie beside the match, where colour decides: blue keeps 3 and red drops to 2.
    EXPECT_EQ(Cell(0, 0)->Health(), 2);
    EXPECT_EQ(Cell(1, 0)->Health(), 3);
    EXPECT_EQ(Cell(1, 1)->Health(), 2);
}

TEST_F(Elements, AStretchyViewShowsWhatItsTileDoes) {
    Play("R");
    // Every trigger leads from any state to the state of the same name, so the current state tells
    // which trigger came last.
    auto* graph = Engine::CreateAsset<Engine::StateGraph>();
    Engine::MachineLayer& layer = graph->layers.emplace_back();
    layer.states["idle"];
    for (const char* trigger : {"fall", "stopfall", "up", "down", "destroy"}) {
        layer.states[trigger];
        layer.transitions.push_back({"*", trigger, {trigger}});
    }
    Engine::SceneObject* picture = Engine::NewObject("View", Tile(0, 0)->Host());
    picture->AddComponent<Engine::StateMachine>()->SetGraph(graph);
    auto* view = picture->AddComponent<TravellerEffectView>();
    view->Init(Tile(0, 0), true);

    // The steps share one view and build on each other. Spawning and tapping are expected to leave
    // the state at "down", where the end of the travel has put it.
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[&] { view->StartMove(); }, "fall"},
        {[&] { view->EndMove(); }, "stopfall"},
        {[&] { view->OnMoveStartedCallbak(Tile(0, 0)->movement); }, "fall"},
        {[&] { view->OnMoveEndedCallbak(Tile(0, 0)->movement); }, "stopfall"},
        {[&] { Engine::StartRoutine(view, view->SetTriggerDelayed(0.2f)); }, "fall"},
        {[&] { view->StartTravel(); }, "up"},
        {[&] { view->LoopTravelEnd(); }, "down"},
        {[&] { view->PlaySpawnAnimation(); }, "down"},
        {[&] { view->PlayTapAnimation(); }, "down"},
        {[&] { view->DestroyView(nullptr, true, {}); }, "destroy"}};
    for (const auto& [step, state] : steps) {
        step();
        // Half a second outlasts the delayed trigger of 0.2 seconds, and every animation has to
        // bring the width back to 1 within it.
        Engine::Game::RunFor(0.5f);
        EXPECT_EQ(view->animator->CurrentState(), state);
        EXPECT_NEAR(picture->LocalScale().x, 1, 1e-4f) << state;
    }
}

TEST_F(Elements, ATileGoesThoughItsViewIsSwitchedOffMeanwhile) {
    Play("R");
    const Engine::Ref<DefaultTile> tile = Tile(0, 0);
    tile->view = Engine::NewObject("View", tile->Host())->AddComponent<TravellerEffectView>();
    tile->view->animator = tile->view->Host()->AddComponent<Engine::StateMachine>();
    tile->Destroy(nullptr);
    Engine::Game::Frames(5);
    // The tile's destruction is still under way after five frames. It has to finish even when the
    // renderer is switched off now, and the Ref turns false once the tile is gone.
    tile->DeactivateRenderer();
    EXPECT_TRUE(tile);
    Engine::Game::Frames(30);
    EXPECT_FALSE(tile);
}

TEST_F(Elements, ALayerGoesWithATileThatLeavesOrUnderAnEffectOnTheBareCell) {
    auto* layered = AddCellTemplate<LayeredBoardPiece>("Layered", BoardPieceType::LAYER);
    layered->SetHealth(4);
    layered->DestroyLayerOnDetachTile = true;
    cells[{0, 0}] = "Layered";
    Play("R");
    auto* effect = Engine::NewObject("Effect")->AddComponent<LineDestroyElementEffect>();
    // Health goes 4, 4, 3, 2: the effect spares a cell with a tile on it, detaching the tile costs
    // one layer, and the same effect then costs another.
    Cell(0, 0)->ElementAffectedBy(effect);
    EXPECT_EQ(Cell(0, 0)->Health(), 4) << "its tile protects it";
    Tile(0, 0)->DetachFromBoard();
    EXPECT_EQ(Cell(0, 0)->Health(), 3);
    Cell(0, 0)->ElementAffectedBy(effect);
    EXPECT_EQ(Cell(0, 0)->Health(), 2);
}

TEST_F(Elements, ACellTakesOverWhatAnotherIs) {
    cells[{0, 1}] = "Jail";
    Play("R G");
    auto* jail = static_cast<JailBlockerBoardPiece*>(Cell(0, 1));
    jail->DestroyLayerOnNearbyMatch = true;
    jail->canMatchTile = false;
    Engine::NewObject("Bars", jail->Host());
    auto* copy = Engine::NewObject("Copy", templates)->AddComponent<JailBlockerBoardPiece>();
    Engine::NewObject("Old", copy->Host());
    // The copy takes over health, neighbours, tile, flags and children. Its own child has to make
    // way at once, since no frame passes before the checks.
    copy->InitWith(jail);
    EXPECT_EQ(copy->Health(), 3);
    EXPECT_EQ(copy->Left(), Cell(0, 0));
    EXPECT_EQ(copy->Tile(), Tile(0, 1));
    EXPECT_TRUE(copy->DestroyLayerOnNearbyMatch && !copy->canMatchTile);
    EXPECT_EQ(copy->Host()->ChildCount(), jail->Host()->ChildCount());
    EXPECT_FALSE(copy->Host()->Find("Old"));
}

TEST_F(Elements, LayeredViewsWriteTheHealthThatIsLeft) {
    const auto addText = [](Engine::Component* view) { return view->Host()->AddComponent<Engine::WorldText>(); };
    DefaultTile* crate = AddTemplate<DefaultTile>('#', Types::TileType::LAYERED_TILE);
    auto* tileView = Engine::NewObject("View", crate->Host())->AddComponent<StrechyLayerTileView>();
    tileView->layerText = addText(tileView);
    auto* layered = AddCellTemplate<LayeredBoardPiece>("Layered", BoardPieceType::LAYER);
    layered->SetHealth(3);
    auto* cellView = Engine::NewObject("View", layered->Host())->AddComponent<LayerBoardPieceView>();
    cellView->layerText = addText(cellView);
    cellView->Host()->AddComponent<Engine::SpriteRenderer>();
    cells[{0, 1}] = "Layered";
    // The crate's health comes from its spawn rule, while the cell's comes from its template; both
    // start at 3.
    prepare = [](BoardData* board) { board->At(0, 0)->initialTileSpawnRule->ruleEntries.front().health = 3; };
    Play("# R");
    for (Match3BoardElement* element : std::vector<Match3BoardElement*>{Tile(0, 0), Cell(0, 1)}) {
        const auto* text = element->view->Get<Engine::WorldText>();
        EXPECT_EQ(text->Text(), "3") << element->Name();
        // One of three health points goes, so the element and its text are still there to be read.
        element->Destroy(nullptr);
        Rest();
        EXPECT_EQ(text->Text(), "2") << element->Name();
    }
}

TEST_F(Elements, ATileWithTheControllersMoveFallsAlike) {
    DefaultTile* tile = AddTemplate<DefaultTile>('#', Types::TileType::GRAVITY_BLOCKER);
    // The usual Move has to be gone from the template before the other is added, so that the tile
    // has a single component moving it.
    Engine::DestroyNow(tile->Get<Move>());
    tile->Host()->AddComponent<MoveByController>();
    Play("#\n_\n_");
    Rest();
    EXPECT_EQ(Picture(), "_\n_\n#");
    // Row 0 lies straight above the tile in row 2, so the direction points up and has no part in
    // z.
    const Engine::Vector3 way = Tile(2, 0)->Get<MoveByController>()->CalculateMoveDir(Cell(0, 0)->LocalPosition());
    EXPECT_EQ(way, Engine::Vector3(0, 1, 0)) << "it keeps its depth";
    ExpectAtRest();
}

}  // namespace
}  // namespace Gemvale::Core
