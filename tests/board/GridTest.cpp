// A board as it is put together: its grid, its outline, its walls, and the sets that it is made from.
#include <nlohmann/json.hpp>

#include "TestBoard.h"
#include "board/grid/DataController.h"
#include "board/grid/VZ3Utils.h"
#include "board/grid/WallData.h"
#include "board/spawning/RuleEntryProperties.h"
#include "elements/LayeredBoardPiece.h"
#include "elements/Match3BoardPieceWall.h"
#include "elements/Match3BoardPieceWallView.h"
#include "elements/effects/CrossDestroyElementEffect.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "engine/register/JsonText.h"
#include "services/AssetPath.h"

namespace Gemvale::Core {
namespace {

using BoardElement::LinkType;

// A blocker of the game, with members that a spawn entry can set.
class StubbornTile : public DefaultTile {
public:
    int hits = 1;
    float weight = 0.5f;
    TileColorType wanted = TileColorType::None;

    // Makes the three members known by name at run time, which is how spawn properties find them.
    // A member that is missing from this list could not be set that way.
    BOOST_DESCRIBE_CLASS(StubbornTile, (DefaultTile), (hits, weight, wanted), (), ())
};
REGISTER_CLASS(StubbornTile)

class GridTest : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        // This switch is shared by the whole program, so TearDown turns it off again for the tests
        // that follow.
        Debug::Enabled = true;
    }
    void TearDown() override {
        Debug::Enabled = false;
        TestBoard::TearDown();
    }
};

// Borders.

class BorderTest : public GridTest {
protected:
    void SetUp() override {
        GridTest::SetUp();
        options.borders = true;
        prepare = [this](BoardData* board) {
            auto* set = Engine::CreateAsset<Data::BorderSet>();
            // Makes one template per border type. It relies on the enum running from 0 without
            // gaps up to the last inverse corner.
            for (int type = 0; type <= int(BorderType::Inverse_Corner_BottomLeft); type++) {
                auto* piece = Engine::NewObject("Border", templates)->AddComponent<Match3ElementBorder>();
                piece->match3BorderType = BorderType(type);
                set->prefabs.push_back(piece->Host());
            }
            board->SetBorderSet(set);
            auto* renderer = board->Get<Match3BoardRenderer>();
            // With cells one unit apart the offsets are plain fractions: 0.25 lies inside the
            // cell, in one of its quarters, and 0.75 lies beyond its edge.
            renderer->horizontalTileDistance = renderer->verticalTileDistance = 1;
        };
    }

    // The pieces of one cell, each with its place from the cell's middle.
    std::string BordersOf(int row, int column) const {
        // The pieces come in the order of the child objects, so the expected texts also pin down
        // the order in which borders are made.
        std::string all;
        for (const auto* piece : Board()->GetAllInChildren<Match3ElementBorder>()) {
            // Compares the cell that a piece belongs to and not its place, since a cell also owns
            // pieces beyond its own edge.
            if (piece->BoardPiece() != Cell(row, column)) continue;
            const Engine::Vector3 place = piece->Host()->Position() - Cell(row, column)->Host()->Position();
            char text[80];
            std::snprintf(text, sizeof text, "%s %g,%g\n", piece->Name().c_str(), place.x, place.y);
            all += text;
        }
        return all;
    }
};

TEST_F(BorderTest, ALoneCellIsFramedOnAllSides) {
    Load("R");
    // Four quarters with four pieces each. Pieces outside are named as seen from the empty
    // neighbour: the one above the cell, at y 0.75, has its line at the bottom.
    EXPECT_EQ(BordersOf(0, 0),
              "None_Filled -0.25,0.25\nLine_Bottom -0.25,0.75\nLine_Right -0.75,0.25\n"
              "Inverse_Corner_BottomRight -0.75,0.75\n"
              "None_Filled 0.25,0.25\nLine_Bottom 0.25,0.75\nLine_Left 0.75,0.25\n"
              "Inverse_Corner_BottomLeft 0.75,0.75\n"
              "None_Filled -0.25,-0.25\nLine_Top -0.25,-0.75\nLine_Right -0.75,-0.25\n"
              "Inverse_Corner_TopRight -0.75,-0.75\n"
              "None_Filled 0.25,-0.25\nLine_Top 0.25,-0.75\nLine_Left 0.75,-0.25\n"
              "Inverse_Corner_TopLeft 0.75,-0.75\n");
}

TEST_F(BorderTest, HolesAreFramedByWhatIsFilledAroundThem) {
    Load(
        "R G R\n"
        "G . G\n"
        "R G R");
    // The hole has filled cells on all four sides, so each of its quarters becomes a corner.
    EXPECT_EQ(BordersOf(1, 1),
              "Corner_TopLeft -0.25,0.25\nCorner_TopRight 0.25,0.25\n"
              "Corner_BottomLeft -0.25,-0.25\nCorner_BottomRight 0.25,-0.25\n");
    EXPECT_EQ(BordersOf(0, 1).find("Corner"), std::string::npos) << "the board's edge is straight here";
    Load(
        ". . R\n"
        ". . .\n"
        ". G .");
    // Each quarter is chosen by the neighbours it touches. Nothing lies at the top left; at the
    // top right only the diagonal cell is filled, which gives an inverse corner; the filled cell
    // below gives a line in both lower quarters.
    EXPECT_EQ(BordersOf(1, 1),
              "None_Empty -0.25,0.25\nInverse_Corner_TopRight 0.25,0.25\n"
              "Line_Bottom -0.25,-0.25\nLine_Bottom 0.25,-0.25\n");
}

// The grid.

TEST_F(GridTest, ALevelBecomesABoard) {
    // The top row begins with three red tiles, so the start has a match to break up.
    options.undoMatches = true;
    Play(
        "R R R G B Y O P\n"
        "G B Y O P R G B\n"
        "Y O G . G B Y O\n"
        "G G P B Y O P R");
    const BoardData* board = Board();
    // Cells are 1.008 apart: column 3 lies at 3 * 1.008 = 3.024, and row 1 one step down, at a
    // negative y.
    EXPECT_EQ(Engine::Distance(Cell(1, 3)->LocalPosition(), {3.024f, -1.008f, 0.1f}) < 0.001f, true);
    EXPECT_TRUE(Cell(2, 3)->IsEmpty());
    EXPECT_TRUE(Cell(3, 0)->IsFloor);
    EXPECT_EQ(Cell(0, 0)->Right(), Cell(0, 1));
    EXPECT_EQ(Tile(1, 1)->BoardPiece(), Cell(1, 1));
    EXPECT_EQ(Tile(1, 1)->Name(), "TileBlue");

    // Also after ready-made matches were broken: the index holds exactly what stands in the grid.
    TileList standing;
    board->ApplyActionToAll([&](Match3BoardPiece* cell) {
        if (cell->Tile()) standing.push_back(cell->Tile());
    });
    // Both lists are sorted by address because only their content matters. A tile that was
    // replaced but is still indexed, or is indexed twice, would make them differ.
    TileList indexed = Board()->GetTilesByTileType(Types::TileType::NORMAL);
    // Four rows of eight, less the hole.
    EXPECT_EQ(standing.size(), 31u);
    std::sort(standing.begin(), standing.end());
    std::sort(indexed.begin(), indexed.end());
    EXPECT_EQ(indexed, standing);
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(GridTest, ABadCellNameIsLoggedAndTheBuildGoesOn) {
    // A cell's place is read from its name. One name here has no coordinates, and the other names
    // row 7 of a board with two rows.
    prepare = [](BoardData* board) {
        board->At(0, 1)->Host()->SetName("Nameless");
        board->At(1, 0)->Host()->SetName("[7,0] DefaultBoardPiece");
    };
    Load(
        "R G\n"
        "G B");
    EXPECT_TRUE(log.Contains("Nameless"));
    EXPECT_TRUE(log.Contains("[7,0] DefaultBoardPiece"));
    // The cell that claimed row 7 leaves its own place in the grid empty.
    EXPECT_TRUE(log.Contains("BoardPiece at board pos: 1, 0 is NULL! "));
    EXPECT_TRUE(Tile(0, 0));
    EXPECT_TRUE(Tile(1, 1));
}

TEST_F(GridTest, ATallBoardShowsAWindowOfItsRows) {
    auto* board = Engine::NewObject("Board")->AddComponent<BoardData>();
    // The rows must be set before CreateGrid, which builds the cells from them.
    board->SetNumRows(12);
    board->CreateGrid();
    int changes = 0;
    BoardData::OnBottomRowChanged.Add(board, [&changes] { changes++; });
    // With 12 rows the bottom row stays between 7 and 11: 3 becomes 7 and 20 becomes 11. The event
    // depends on the value as given, before it is limited. Setting 11 again is no change, but 3
    // counts as one even though 7 is already stored.
    const struct {
        int set, stored, changes;
    } steps[] = {{3, 7, 1}, {20, 11, 2}, {11, 11, 2}, {7, 7, 3}, {3, 7, 4}};
    for (const auto& step : steps) {
        board->SetBottomRow(step.set);
        EXPECT_EQ(board->BottomRow(), step.stored) << step.set;
        EXPECT_EQ(changes, step.changes) << step.set;
    }
    // The window now shows rows 0 to 7. Row 8 is outside it but still on the board, and the two
    // questions differ in just that.
    EXPECT_FALSE(board->IsValidCoord(8, 0));
    EXPECT_TRUE(board->IsValidBoardPosition(8, 0));
    int visited = 0;
    const auto count = [&visited](Match3BoardPiece*) { visited++; };
    // A row outside the window is not visited at all. A column is visited over all 12 rows, while
    // ApplyActionToAll keeps to the 8 by 8 cells of the window.
    board->ApplyActionToRow(8, count, false);
    EXPECT_EQ(visited, 0);
    board->ApplyActionToColumn(0, count, false);
    EXPECT_EQ(visited, 12);
    board->ApplyActionToAll(count);
    EXPECT_EQ(visited, 12 + 8 * 8);

    // The window of a board that is smaller than it ends with the board.
    board->SetNumRows(3);
    board->SetBottomRow(2);
    EXPECT_EQ(board->BottomRow(), 2);
}

TEST_F(GridTest, TilesChangePlaces) {
    Load(
        "B _\n"
        "_ R");
    EXPECT_EQ(Board()->ToString(), "B        \n     R   ");
    // The second cell holds no tile, so a switch may also be a plain move.
    Board()->SwitchTiles(Cell(0, 0), Cell(0, 1), true);
    EXPECT_EQ(Picture(), "_ B\n_ R");
    // The tile's object has moved too, not just its entry in the grid.
    EXPECT_EQ(Tile(0, 1)->LocalPosition(), Cell(0, 1)->LocalPosition());
}

TEST_F(GridTest, ATileWaitsForTheOneThatGoes) {
    Load("R G");
    DefaultTile* old = Tile(0, 0);
    old->SetIsDestroying(true);
    const auto spawn = [this] {
        Board()->BoardRenderer()->SpawnSafelySpecificTileAt({0, 0}, Types::TileType::NORMAL, TileColorType::Green, {},
                                                            false);
    };
    // Returns with the board unchanged because the old tile is still going; its OnDestroyed then
    // lets the green one in.
    spawn();
    EXPECT_EQ(Picture(), "R G");
    old->OnDestroyed();
    EXPECT_EQ(Picture(), "G G");
}

// Neighbours.

TEST_F(GridTest, QuestionsAboutNeighbours) {
    Load(
        "R R B G\n"
        "R Y R G\n"
        "B G R .");
    // A corner cell has three neighbours, and places outside the board are left out. The
    // comparison fixes their order as well: right, diagonal, below.
    const BoardPieceList corner{Cell(0, 1), Cell(1, 1), Cell(1, 0)};
    EXPECT_EQ(VZ3Utils::Get3x3SquareNeighborsBoardPieces(Cell(0, 0)), corner);
    // Two cells are asked for, but after 2,2 comes a hole, which isn't returned.
    EXPECT_EQ(VZ3Utils::GetNextBoardPiecesInDirection(Cell(2, 1), TileMoveDirection::Right, 2).size(), 1u);

    // Named once for each way in which a red tile there would line up: a row and a square, a row and a column, a
    // column.
    const BoardPieceList matching{Cell(1, 1), Cell(1, 1), Cell(0, 2), Cell(0, 2), Cell(2, 0)};
    // Cell 0,3 is asked about too and is missing from the answer, since a red tile there would
    // line up with nothing.
    EXPECT_EQ(VZ3Utils::GetMatchingBoardPieces(Tile(0, 0), {Cell(1, 1), Cell(0, 2), Cell(2, 0), Cell(0, 3)}), matching);

    using enum TileColorType;
    using Corner = TileCornerDirection;
    // The colours are those of the two cells that share a side with the tile at that corner. The
    // diagonal cell doesn't count: TopRight gives no blue, although 0,2 is blue. Two red
    // neighbours give one entry.
    const std::pair<TileCornerDirection, VZ3Utils::Colors> besideCorners[] = {{Corner::TopLeft, {Red}},
                                                                              {Corner::TopRight, {Red}},
                                                                              {Corner::BottomRight, {Red, Green}},
                                                                              {Corner::BottomLeft, {Green, Red}},
                                                                              {Corner::None, {}}};
    for (const auto& [which, colors] : besideCorners)
        EXPECT_EQ(VZ3Utils::Get2x2DirectionalNeighborsColors(Tile(1, 1), which), colors) << int(which);
}

// Walls.

class WallTest : public GridTest {
protected:
    template <class T>
    T* Effect(int row, int column) {
        T* effect = Engine::NewObject("Effect")->AddComponent<T>();
        // The origin from which the effect's reach is counted.
        effect->BoardElement = Cell(row, column);
        return effect;
    }
    // The sides of the cell on which a wall is hit.
    std::string Hits(int row, int column, AbstractDestroyElementEffect* effect) const {
        // Tries a wall on one side after another and collects the first letters of those that are
        // hit, so the order is T, R, B, L whatever the effect.
        std::string sides;
        for (const LinkType side : {LinkType::Top, LinkType::Right, LinkType::Bottom, LinkType::Left}) {
            WallData wall;
            wall.WallDirection = side;
            if (wall.CheckBoundsFor(Cell(row, column), effect)) sides += Engine::NameOf(side)[0];
        }
        return sides;
    }
    std::string Field(int size) const {
        std::string picture;
        for (int row = 0; row < size; row++) {
            // Along a row or a column the remainder runs through all three values, so one in three
            // tiles is green. No three in a line and no square of four share a colour, and the
            // field starts without matches.
            for (int column = 0; column < size; column++) picture += (row + 2 * column) % 3 ? "R " : "G ";
            picture += '\n';
        }
        return picture;
    }
};

// The game's area effects, with what matters for walls.
class Blast : public BaseDestroyElementEffect {
    BOOST_DESCRIBE_CLASS(Blast, (BaseDestroyElementEffect), (), (), ())
};
REGISTER_CLASS(Blast)

TEST_F(WallTest, EffectsHitTheWallsInTheirWay) {
    Load(Field(9));
    auto* line = Effect<LineDestroyElementEffect>(4, 4);
    // Only the line's direction decides here: cell 1,7 isn't in column 4, yet its top and bottom
    // count as hit.
    EXPECT_EQ(Hits(1, 7, line), "TB");
    line->destroyRow = true;
    EXPECT_EQ(Hits(4, 6, line), "RL");
    // A reach of 0 hits no wall, even on the line itself.
    line->AreaEffect = 0;
    EXPECT_EQ(Hits(4, 6, line), "");

    auto* cross = Effect<CrossDestroyElementEffect>(4, 4);
    // Where the arms meet all four sides are hit; further out only the two that the arm passes
    // through.
    EXPECT_EQ(Hits(4, 4, cross), "TRBL");
    EXPECT_EQ(Hits(4, 6, cross), "RL");
    EXPECT_EQ(Hits(1, 4, cross), "TB");

    auto* area = Effect<Blast>(4, 4);
    // A wall is hit when it lies between two cells of the area, and spared on the outline. With
    // reach 1, cell 3,4 is on the upper edge and keeps its top wall. With reach 3, cell 1,6 also
    // keeps its right wall, as if the corner 1,7 were not part of the area.
    const struct {
        int reach, row, column;
        const char* sides;
    } table[] = {
        {1, 4, 4, "TRBL"}, {1, 3, 4, "RBL"}, {1, 2, 4, ""},     {1, 3, 5, "BL"},  {1, 4, 5, "TBL"}, {1, 5, 3, "TR"},
        {2, 3, 4, "TRBL"}, {2, 2, 4, "RBL"}, {2, 3, 5, "TRBL"}, {3, 1, 5, "RBL"}, {3, 1, 6, "BL"},  {3, 3, 7, "TBL"},
    };
    for (const auto& row : table) {
        area->AreaEffect = row.reach;
        EXPECT_EQ(Hits(row.row, row.column, area), row.sides) << row.reach << ": " << row.row << ", " << row.column;
    }
    // The reach is still 3 from the last row of the table. A directional effect hits only the side
    // that faces its origin, which for a cell above it is the bottom.
    area->IsDirectional = true;
    EXPECT_EQ(Hits(3, 4, area), "B");

    // One that a tile began counts from its cell.
    area->BoardElement = Tile(4, 4);
    // This cell is to the left of the origin, so the side facing it is the right one.
    EXPECT_EQ(Hits(4, 3, area), "R");
}

TEST_F(WallTest, WallsWearAndBreak) {
    // Must come before the load below, which reads the game's own configuration.
    Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
    const auto* templates =
        Engine::Load<WallsControllerConfiguration>("Gemvale/Configuration/WallsControllerConfiguration");
    ASSERT_TRUE(templates);
    // byMatch is what CanDestroyWith answers for no element at all, byEffect what it answers for
    // an element.
    const struct {
        WallType type;
        bool byMatch, byEffect;
    } kinds[] = {
        {WallType::SOFT, true, false}, {WallType::STRONG, false, true}, {WallType::INDESTRUCTIBLE, false, false}};
    for (const auto& kind : kinds) {
        SCOPED_TRACE(Engine::NameOf(kind.type));
        const auto* source = AssetPath::Load<Match3BoardPieceWall>(templates->GetPathFor(kind.type));
        ASSERT_TRUE(source);
        // A Ref and not a plain pointer, so that the end of the test can see when the object is
        // gone.
        Engine::Ref<Match3BoardPieceWall> wall = Engine::Instantiate(source);
        auto data = std::make_shared<WallData>();
        data->Health = 2;
        data->WallDirection = LinkType::Right;
        wall->Init(data);
        EXPECT_EQ(wall->CanDestroyWith(nullptr), kind.byMatch);
        // The wall serves as its own cause here; what matters is that there is one.
        EXPECT_EQ(wall->CanDestroyWith(wall), kind.byEffect);

        const auto* view = wall->GetInChildren<Match3BoardPieceWallView>();
        ASSERT_TRUE(view);
        // The view has a child object for each direction and shows the one on which the wall
        // stands.
        EXPECT_TRUE(view->Host()->Find("Right")->ActiveSelf());
        EXPECT_FALSE(view->Host()->Find("Top")->ActiveSelf());
        int hits = 0;
        const Engine::Action count([&hits] { hits++; });
        wall->Hit(count);
        // Hitting an indestructible wall doesn't call back, so whoever counts hits hears nothing.
        if (kind.type == WallType::INDESTRUCTIBLE) {
            EXPECT_EQ(hits, 0);
            continue;
        }
        // One of the two hits has landed, and the view shows its stage 1 instead of stage 2.
        EXPECT_TRUE(view->Host()->Find("Right/1")->ActiveSelf());
        EXPECT_FALSE(view->Host()->Find("Right/2")->ActiveSelf());
        wall->Hit(count);
        EXPECT_EQ(hits, 2);
        // The wall counts as destroyed at once, but its object stays for up to 0.4 seconds. Code
        // that meets a wall in that time has to ask IsDestroyed and not just test the pointer.
        EXPECT_TRUE(wall && wall->IsDestroyed());
        Engine::Game::RunFor(0.4f);
        EXPECT_FALSE(wall);
    }
    EXPECT_EQ(log.Errors(), 0);
}

// Sets.

TEST_F(GridTest, SetsFindTheirTemplates) {
    auto* layered = AddCellTemplate<LayeredBoardPiece>("LayeredBoardPiece", BoardPieceType::LAYER);
    auto* cells = Engine::CreateAsset<Data::BoardPieceSet>();
    cells->prefabs = cellTemplates;
    auto* cell = Engine::Instantiate(layered);
    EXPECT_EQ(cell->Name(), "LayeredBoardPiece");
    // Cells on a board carry their coordinates in front of the name; the id has to be found
    // without them.
    cell->Host()->SetName("[2,5] LayeredBoardPiece");
    EXPECT_EQ(cells->GetPrefabId(cell->Host()), "LayeredBoardPiece");
    EXPECT_EQ(cells->GetPrefabById("LayeredBoardPiece"), layered->Host());
    cell->Host()->SetName("[2,5] Renamed");
    // The id outlives a change of name, so it isn't simply cut out of the name.
    EXPECT_EQ(cells->GetPrefabId(cell->Host()), "LayeredBoardPiece");
    // Here the name is taken as it stands, coordinates included, and matches no template.
    EXPECT_FALSE(cells->GetPrefabByName("[2,5] LayeredBoardPiece"));

    auto* tiles = Engine::CreateAsset<Data::TileSet>();
    for (const auto& [letter, tile] : tileTemplates) tiles->prefabs.push_back(tile->Host());
    // No normal template is without a colour, so an exact search finds nothing. With the last
    // argument true, a coloured one is accepted instead.
    EXPECT_FALSE(tiles->GetPrefabByTypeAndColor(Types::TileType::NORMAL, TileColorType::None, false));
    EXPECT_EQ(tiles->GetPrefabByTypeAndColor(Types::TileType::NORMAL, TileColorType::None, true)->Name(), "TilePink");
    EXPECT_EQ(tiles->GetPrefabByTypeAndColor(Types::TileType::NORMAL, TileColorType::Red, false)->Name(), "TileRed");
}

TEST_F(GridTest, MissingSetsAreLoggedOnce) {
    // An empty name asks for no set and is no error; a name that can't be found is.
    EXPECT_FALSE(DataController::GetConfigSet<Data::TileSet>(""));
    EXPECT_EQ(log.Errors(), 0);
    EXPECT_FALSE(DataController::GetConfigSet<Data::TileSet>("Nowhere"));
    EXPECT_EQ(log.Errors(), 1);
    EXPECT_TRUE(log.Contains("[DataController] Config set not exits. name = Nowhere"));
    // A path that climbs out of its folder is answered like a board that doesn't exist.
    EXPECT_FALSE(DataController::GetBoardTemplate("../../Secret", nullptr));
    EXPECT_TRUE(log.Contains("[DataController] Board template not exits."));
}

TEST_F(GridTest, TheShippedBoardTemplateIsComplete) {
    // Swaps the tests' own templates for the game's content, so that an asset that was lost or
    // renamed shows up here.
    Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
    const BoardData* board = DataController::GetDefaultBoardTemplate(nullptr);
    ASSERT_TRUE(board);
    EXPECT_TRUE(board->BoardPieceSet()->GetFirstPrefab<Match3BoardPiece>());
    EXPECT_TRUE(board->TileSet()->GetPrefabByTypeAndColor(Types::TileType::NORMAL, TileColorType::Green, false));
    EXPECT_GE(board->BorderSet()->GetAllPrefabs<Match3ElementBorder>().size(), 13u);
    EXPECT_TRUE(board->WinConditionsSet()->GetFirstPrefab<AbstractWinCondition>());
    EXPECT_TRUE(DataController::GetDefaultConfigSet<Data::LoseConditionSet>()->GetFirstPrefab<AbstractLoseCondition>());
    EXPECT_TRUE(DataController::GetDefaultMoveDefinition() && DataController::GetDefaultRendererMoveDefinition());
    EXPECT_EQ(log.Errors(), 0);
}

// Levels.

TEST_F(GridTest, ALevelKnowsItsBoardsAndTheLimitBesideThem) {
    MakeScene();
    Engine::SceneObject* object = MakeLevel({"R G", "B Y"});
    auto* level = object->Get<LevelData>();
    ASSERT_EQ(level->BoardDatas().size(), 2u);
    // The boards have limits of their own, but these don't count as a limit for the whole level.
    EXPECT_FALSE(level->SearchGlobalLoseCondition());
    EXPECT_EQ(level->GetLevelType(), "[Congratulations!],[Congratulations!]");
    auto* limit = Engine::NewObject("Limit", object)->AddComponent<MoveLoseCondition>();
    // The limit must be found even while the level is switched off.
    object->SetActive(false);
    level->InitComponent();
    EXPECT_EQ(level->GlobalLoseCondition(), limit);
    // A limit for the level doesn't replace the one that a board has.
    EXPECT_NE(level->BoardDatas()[1]->LoseCondition(), limit);
    EXPECT_TRUE(level->BoardDatas()[1]->ConfigLevel());
}

// Properties of spawn entries.

TEST_F(GridTest, SpawnEntriesSetMembersOfGameTiles) {
    // Values are given as text, and the type says how the text is to be read.
    const auto property = [](const char* name, PropertyType type, const char* value) {
        PropertyData made;
        made.name = name;
        made.context = PropertyContext::AUTO_GENERADED;
        made.SetPropertyType(type);
        made.SetSerializedValue(value);
        return made;
    };
    auto* tile = Engine::NewObject("Stubborn")->AddComponent<StubbornTile>();
    // The name unknown fits no member, and health isn't among those that StubbornTile describes.
    // Both are passed over without an error, and the health stays 1.
    RuleEntryPropertiesProvider::SetProperties(
        tile, {property("hits", PropertyType::INTEGER, "3"), property("weight", PropertyType::FLOAT, "2"),
               property("unknown", PropertyType::INTEGER, "9"), property("health", PropertyType::INTEGER, "9")});
    EXPECT_EQ(tile->hits, 3);
    EXPECT_EQ(tile->weight, 2);
    EXPECT_EQ(tile->Health(), 1);
    EXPECT_EQ(log.Errors(), 0);

    // There and back again.
    tile->wanted = TileColorType::Red;
    auto* other = Engine::NewObject("Stubborn")->AddComponent<StubbornTile>();
    // The enum member goes this way as well, which the texts above didn't try.
    RuleEntryPropertiesProvider::SetProperties(other, RuleEntryPropertiesProvider::GetProperties(tile));
    EXPECT_EQ(other->hits, 3);
    EXPECT_EQ(other->wanted, TileColorType::Red);
}

TEST_F(GridTest, PropertiesConvertTheirValues) {
    PropertyData property;
    property.SetPropertyType(PropertyType::BOOL);
    EXPECT_FALSE(property.BoolValue());
    // A fresh truth value has a text at once, while the fresh integer below has an empty one.
    EXPECT_EQ(property.SerializedValue(), "false");
    property.SetPropertyType(PropertyType::INTEGER);
    EXPECT_EQ(property.SerializedValue(), "");
    // A number in quotes is accepted and comes back without them.
    property.SetSerializedValue("\"12\"");
    EXPECT_EQ(property.IntValue(), 12);
    EXPECT_EQ(property.SerializedValue(), "12");
    property.SetPropertyType(PropertyType::ENUM);
    // The integer 12 from before doesn't show through in either enum type: the unknown one has no
    // value, and the known one gives 0.
    property.SetEnumTypeName("Gemvale.Core.Types.NoSuchThing");
    EXPECT_FALSE(property.EnumValue());
    property.SetEnumTypeName("Gemvale.Core.Types.TileColorType");
    EXPECT_EQ(property.EnumValue(), 0);

    // One entry with a property and one without; the empty one still counts towards the size.
    const std::vector<PropertiesData> list{{{property}}, {}};
    PropertyData outer;
    outer.SetPropertyType(PropertyType::LIST);
    outer.SetListValue(list);
    EXPECT_EQ(outer.ListValue().size(), 2u);
    // Text that isn't valid JSON gives an empty list and doesn't throw.
    outer.SetSerializedValue("{broken");
    EXPECT_EQ(outer.ListValue().size(), 0u);
}

TEST_F(GridTest, PropertiesOfEveryKindComeBackFromAMap) {
    using Provider = RuleEntryPropertiesProvider;
    // Kinds are told from the JSON values themselves. An enum would look like a number, so it
    // comes as an object that names its type.
    const Engine::Json map = Engine::ParseJson(R"({"hits": 3, "word": "oak", "sizes": [1, 2], "inner": {"speed": 2.5},
        "wanted": {"$enumType": "Gemvale.Core.Types.TileColorType", "value": 3}})");
    const PropertiesData data{Provider::GetPropertiesFromDictionaryOfParams(map)};
    EXPECT_EQ(data.GetValue<int>("hits"), 3);
    EXPECT_EQ(data.GetValue<std::string>("word"), "oak");
    EXPECT_EQ(data.GetValue<float>("speed"), 2.5f) << "without its parent's name";
    EXPECT_EQ(data.GetValue<TileColorType>("wanted"), TileColorType::Blue);
    EXPECT_TRUE(data.GetPropertyData("wanted")->GetAppliedType()->enumeration);
    // Each element of a list becomes a set of properties of its own, with the value under the name
    // item.
    EXPECT_EQ(data.GetPropertyData("sizes")->ListValue().at(1).GetValue<int>("item"), 2);
    EXPECT_EQ(data.GetValue<int>("word"), 0) << "another kind";
    // The inner object was taken apart into its members, so nothing is left under its own name.
    EXPECT_TRUE(data.GetValue("inner").is_null());

    PropertyData nested = *Provider::GetPropertyFromObject("all", map);
    EXPECT_EQ(nested.PropertiesValue().GetValue<TileColorType>("wanted"), TileColorType::Blue);
    // Going through one nested property or through the plain list must lead back to the same map.
    EXPECT_EQ(Provider::GetObjectFromProperty(nested), Provider::GetDictionaryOfParamsFromPropertiesData(data));

    // Their texts come from level files.
    nested.SetSerializedValue(R"({"properties": [7]})");
    // The list holds a 7 where a property should be. It is dropped with one logged error, and the
    // rest of the level can still be read.
    EXPECT_TRUE(nested.PropertiesValue().properties.empty());
    EXPECT_EQ(log.Errors(), 1);
    // Far beyond an int, where a plain conversion from floating point would be undefined; the
    // value is held at the largest int.
    nested.SetSerializedValue("1e30");
    EXPECT_EQ(nested.IntValue(), std::numeric_limits<int>::max());
}

}  // namespace
}  // namespace Gemvale::Core
