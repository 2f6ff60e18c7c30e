/*
 * Carries the state of cells and tiles from their components into records and back. Serialize
 * reads the component and Deserialize writes to it, and apart from EmptyBoardPieceSO the overrides
 * call their base first, so that the shared part is done before their own. Tiles standing on a
 * cell travel inside that cell's record, as entries of its initial spawn rule. The registrations
 * at the end give the fields their short names and bind each record class to its component class.
 */
#include "levelio/BoardElementRecords.h"

#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "core/ReflectionUtils.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/system/Log.h"
#include "levelio/Serializer.h"

namespace Gemvale::Serialization {

namespace {

// The cast is unchecked: the object has to be a Match3BoardPiece, which the bindings at the end
// see to by pairing cell records with cell classes.
Match3BoardPiece& PieceOf(Engine::Component* obj) {
    return *static_cast<Match3BoardPiece*>(obj);
}

}  // namespace

// --- Elements --------------------------------------------------------------------------------------------------------

void BoardElementSO::Serialize(Engine::Component* obj) {
    SerializableObjectWithDataSet::Serialize(obj);
    health = static_cast<Match3BoardElement*>(obj)->Health();
}

void BoardElementSO::Deserialize(Engine::Component* obj) {
    SerializableObjectWithDataSet::Deserialize(obj);
    auto* element = static_cast<Match3BoardElement*>(obj);
    // An element that locks its initial health keeps its own, whatever the record says.
    if (!element->LockInitialHealth) element->SetHealth(health);
}

// --- Cells -----------------------------------------------------------------------------------------------------------

void BoardPieceSO::Serialize(Engine::Component* obj) {
    BoardElementSO::Serialize(obj);
    Match3BoardPiece& piece = PieceOf(obj);
    type = piece.boardPieceType;
    row = piece.BoardPosition().row;
    col = piece.BoardPosition().col;
    isEmpty = piece.IsEmpty();
    allowTileDestroy = piece.AllowTileDestroy();
    autoDetermineLinks = piece.autoDetermineLinks;
    avoidRaiseTileChangedEvent = piece.AvoidRaiseTileChangedEvent;
    gravityDirection = piece.GravityDirection;
    gravityIndex = piece.GravityIndex;

    // Starts from the cell's own rule, which must exist. Tiles found on the cell then take the
    // place of its entries: with two tiles standing there, a rule of three entries is saved with
    // just those two.
    initialTileSpawnRule = TileSpawnRuleInfo::From(*piece.initialTileSpawnRule);
    std::vector<RuleEntryInfo> standing;
    for (DefaultTile* tile : piece.GetAllInChildren<DefaultTile>(true)) {
        RuleEntryInfo& entry = standing.emplace_back();
        entry.spawnType = tile->TileType();
        entry.spawnColor = tile->TileColor();
        // The tile is known, so nothing is left to chance: the entry has its exact type and
        // colour, along with its full record.
        entry.randomType = entry.randomColor = false;
        entry.tile = Serializer::As<DefaultTileSO>(Serializer::Serialize(tile));
    }
    // An empty cell keeps the entries of its rule.
    if (!standing.empty()) initialTileSpawnRule->ruleEntries = std::move(standing);

    // Having this info is what marks a spawner when the record is read, so one left from an
    // earlier use of the record must go.
    tileSpawnerInfo.reset();
    if (!piece.IsTileSpawner()) return;
    const auto* spawner = piece.Get<TileSpawnerBehaviour>();
    if (!spawner) {
        Engine::Log::Error(
            "[BoardPieceSO] Wrong spawn configuration. Marked as spawner but hasn't TileSpawnerBehaviour. "
            "boardPiece = " +
            piece.Name());
        // Leaves without the info, so the cell is read back as one that makes no tiles.
        return;
    }
    TileSpawnerInfo& info = tileSpawnerInfo.emplace();
    info.checkBoardProbability = spawner->checkBoardProbability;
    info.scaleMask = spawner->scaleMask;
    // An empty list is left out, and Deserialize then doesn't touch the spawner's own list.
    if (!spawner->possibleSpecialTilesTypes.empty())
        info.possibleSpecialTilesTypes = spawner->possibleSpecialTilesTypes;
    info.tileSpawnRules.emplace();
    for (const auto& rule : spawner->tileSpawnRules) info.tileSpawnRules->push_back(TileSpawnRuleInfo::From(*rule));
}

// Row and column are not set on the cell here; they serve DeserializeName.
void BoardPieceSO::Deserialize(Engine::Component* obj) {
    BoardElementSO::Deserialize(obj);
    Match3BoardPiece& piece = PieceOf(obj);
    const auto* board = piece.GetInParents<BoardData>();
    piece.boardPieceType = type;
    piece.SetIsEmpty(isEmpty);
    piece.SetAllowTileDestroy(allowTileDestroy);
    piece.autoDetermineLinks = autoDetermineLinks;
    piece.AvoidRaiseTileChangedEvent = avoidRaiseTileChangedEvent;
    piece.SetIsTileSpawner(tileSpawnerInfo.has_value());
    piece.GravityDirection = gravityDirection;
    piece.GravityIndex = gravityIndex;
    // The rule is replaced even when the record has none; ToRule is then given null.
    piece.initialTileSpawnRule =
        TileSpawnRuleInfo::ToRule(initialTileSpawnRule ? &*initialTileSpawnRule : nullptr, board);

    if (!tileSpawnerInfo) return;
    // The cell may come without a spawner, so one is added where needed.
    auto* spawner = piece.Host()->GetOrAdd<TileSpawnerBehaviour>();
    if (tileSpawnerInfo->possibleSpecialTilesTypes) {
        spawner->possibleSpecialTilesTypes = *tileSpawnerInfo->possibleSpecialTilesTypes;
    }
    spawner->checkBoardProbability = tileSpawnerInfo->checkBoardProbability;
    spawner->scaleMask = tileSpawnerInfo->scaleMask;
    // No rules and an empty list mean the same: the spawner keeps those it has.
    if (!tileSpawnerInfo->tileSpawnRules || tileSpawnerInfo->tileSpawnRules->empty()) return;
    // Otherwise the recorded rules would be appended: two old and three recorded ones would make
    // five.
    spawner->tileSpawnRules.clear();
    for (const TileSpawnRuleInfo& info : *tileSpawnerInfo->tileSpawnRules) {
        spawner->tileSpawnRules.push_back(TileSpawnRuleInfo::ToRule(&info, board));
    }
}

std::string BoardPieceSO::SerializeId(Engine::Component* obj) {
    const auto* board = obj->GetInParents<BoardData>();
    // Without a board above the cell, or a set of pieces on it, the id is empty.
    return board && board->BoardPieceSet() ? board->BoardPieceSet()->GetPrefabId(obj->Host()) : std::string();
}

std::string BoardPieceSO::SerializeName(Engine::Component* obj) {
    // Saved bare, since DeserializeName formats it again with the record's row and column.
    return PieceOf(obj).UnformattedName();
}

std::string BoardPieceSO::DeserializeName(Engine::Component* obj) {
    return PieceOf(obj).GetFormattedName(row, col);
}

// The first of each pair is the short name the flag is registered under below, so the two places
// have to agree. The flag registered as "onr" is not among them.
std::vector<SerializableObject::KeyMember> LayeredBoardPieceSO::Keys() const {
    return {{"ondest", "DestroyLayerOnDestroyTile"},
            {"ondet", "DestroyLayerOnDetachTile"},
            {"onnm", "DestroyLayerOnNearbyMatch"}};
}

// --- Tiles -----------------------------------------------------------------------------------------------------------

void DefaultTileSO::Serialize(Engine::Component* obj) {
    BoardElementSO::Serialize(obj);
    const auto* tile = static_cast<DefaultTile*>(obj);
    type = tile->TileType();
    color = tile->TileColor();
}

void DefaultTileSO::Deserialize(Engine::Component* obj) {
    BoardElementSO::Deserialize(obj);
    auto* tile = static_cast<DefaultTile*>(obj);
    tile->SetTileType(type);
    tile->SetTileColor(color);
}

std::string DefaultTileSO::SerializeId(Engine::Component* obj) {
    const auto* board = obj->GetInParents<BoardData>();
    // Without a tile set this falls back to the inherited id, where a cell would give an empty
    // one.
    return board && board->TileSet() ? board->TileSet()->GetPrefabId(obj->Host()) : BoardElementSO::SerializeId(obj);
}

}  // namespace Gemvale::Serialization

// Doesn't call the base, so health, gravity, spawner and spawn rule keep the record's defaults.
// The name and id are therefore filled in here, and the cell counts as empty whatever it says
// itself.
void EmptyBoardPieceSO::Serialize(Engine::Component* obj) {
    const auto* piece = static_cast<Gemvale::Core::BoardElement::Match3BoardPiece*>(obj);
    name = SerializeName(obj);
    id = SerializeId(obj);
    type = piece->boardPieceType;
    row = piece->BoardPosition().row;
    col = piece->BoardPosition().col;
    isEmpty = true;
}

void EmptyBoardPieceSO::Deserialize(Engine::Component* obj) {
    // The name is built from row and col, so the record must have been filled before this.
    obj->Host()->SetName(DeserializeName(obj));
    static_cast<Gemvale::Core::BoardElement::Match3BoardPiece*>(obj)->boardPieceType = type;
}

using namespace Gemvale::Serialization;

// Stored data is tied to these short names. They have to differ along one line of inheritance, but
// cells and tiles can both use "t" and "c", as neither derives from the other.
REGISTER_CLASS(BoardElementSO, .Named("health", "h"))
REGISTER_CLASS(BoardPieceSO, .Named("type", "t")
                                 .Named("row", "r")
                                 .Named("col", "c")
                                 .Named("isEmpty", "e")
                                 .Named("allowTileDestroy", "td")
                                 .Named("autoDetermineLinks", "l")
                                 .Named("avoidRaiseTileChangedEvent", "tce")
                                 .Named("gravityDirection", "gv")
                                 .Named("gravityIndex", "gvi")
                                 .Named("tileSpawnerInfo", "tsr")
                                 .Named("initialTileSpawnRule", "isr"))
REGISTER_CLASS(EmptyBoardPieceSO)
REGISTER_CLASS(LayeredBoardPieceSO, .Named("destroyLayerOnDestroyTile", "ondest")
                                        .Named("destroyLayerOnRemoveTile", "onr")
                                        .Named("destroyLayerOnDetachTile", "ondet")
                                        .Named("destroyLayerOnNearbyMatch", "onnm"))
REGISTER_CLASS(DefaultTileSO, .Named("type", "t").Named("color", "c"))
REGISTER_CLASS(LayeredTileSO)

BIND_TYPE(CustomSerializerAttribute, BoardElementSO, Match3BoardElement)
BIND_TYPE(CustomSerializerAttribute, BoardPieceSO, Match3BoardPiece)
BIND_TYPE(CustomSerializerAttribute, EmptyBoardPieceSO, EmptyBoardPiece)
BIND_TYPE(CustomSerializerAttribute, LayeredBoardPieceSO, LayeredBoardPiece)
BIND_TYPE(CustomSerializerAttribute, DefaultTileSO, DefaultTile)
BIND_TYPE(CustomSerializerAttribute, LayeredTileSO, LayeredTile)
