/*
 * Counts hits on honey cells towards a goal and supplies the hidden cell that represents this
 * goal. The number wanted is tuned when the component is initialised, and can also be copied from
 * another condition or set directly. Between OnEnable and OnDisable a static event delivers the
 * hits. Each one on the own board is counted, announced and then tested for the win.
 */
#include "content/objectives/QP_DestroyHoneyBoardPieceWinCondition.h"

#include "board/grid/BoardData.h"
#include "board/spawning/BoardDataProvider.h"
#include "content/objectives/QP_DestroyHoneyBoardPieceWinConditionUpdateInfo.h"
#include "content/tiles/QP_HoneyTiles.h"
#include "core/Debug.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"

REGISTER_CLASS(QP_DestroyHoneyBoardPieceWinCondition)

void QP_DestroyHoneyBoardPieceWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    QP_HoneyBoardPiece::OnAnyHoneyHit.Add(this, &QP_DestroyHoneyBoardPieceWinCondition::HandleOnAnyHoneyHit);
}

void QP_DestroyHoneyBoardPieceWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    QP_HoneyBoardPiece::OnAnyHoneyHit.Remove(this, &QP_DestroyHoneyBoardPieceWinCondition::HandleOnAnyHoneyHit);
}

void QP_DestroyHoneyBoardPieceWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    // Comes after the base class has been initialised, and replaces the number wanted with the
    // tuned one.
    ConfigureDestroyNumber();
}

void QP_DestroyHoneyBoardPieceWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    // Just the number wanted is taken over, not the hits counted so far. A condition of another
    // type, or null, leaves the number here as it is.
    if (const auto* honey = dynamic_cast<QP_DestroyHoneyBoardPieceWinCondition*>(other))
        minHoneyDestroyed = honey->minHoneyDestroyed;
}

void QP_DestroyHoneyBoardPieceWinCondition::ConfigureDestroyNumber() {
    minHoneyDestroyed = GetTweaksDestroyNumber(minHoneyDestroyed);
}

void QP_DestroyHoneyBoardPieceWinCondition::HandleOnAnyHoneyHit(Match3BoardPiece* piece) {
    // The event reports hits on every board, so those from elsewhere are dropped here. Hits after
    // completion are ignored as well.
    if (isCompleted || !IsOnOwnBoard(piece)) return;
    // Counted before the update is raised, so listeners already see the lower number left.
    currentHoneyDestroyed++;
    QP_DestroyHoneyBoardPieceWinConditionUpdateInfo info;
    info.winCondition = this;
    // One hit is one step down in the number left.
    info.objectivesUpdated = -1;
    RaiseOnConditionUpdated(&info);
    CheckWin();
}

bool QP_DestroyHoneyBoardPieceWinCondition::Check() {
    if (currentHoneyDestroyed < minHoneyDestroyed) return false;
    // With 10 wanted, the ninth hit returns false above and the tenth gets here. The flag then
    // stops HandleOnAnyHoneyHit from counting further.
    isCompleted = true;
    return true;
}

void QP_DestroyHoneyBoardPieceWinCondition::SetObjective(int objective) {
    AbstractWinCondition::SetObjective(objective);
    minHoneyDestroyed = objective;
    // Zero also clears the count. Another value keeps it: after 4 hits an objective of 6 leaves 2
    // to go.
    if (objective == 0) currentHoneyDestroyed = 0;
}

// Reports know the goal by this text, as it is written.
std::string QP_DestroyHoneyBoardPieceWinCondition::GetWinCondTypeDescription() {
    // The number is the whole goal, not what is left, so the text does not change with each hit.
    return Engine::Format("Destry {0} honey layer", minHoneyDestroyed);
}

std::string QP_DestroyHoneyBoardPieceWinCondition::GetLevelType(AbstractLoseCondition* /*loseCondition*/) {
    return GetWinCondTypeDescription();
}

// What stands for it in the display of goals

Match3BoardElement* QP_DestroyHoneyBoardPieceWinCondition::GetConditionTile() {
    if (cachedBoardPiece) return cachedBoardPiece;
    BoardDataProvider* provider = Provider();
    // A missing provider and a provider without a honey cell end the same way, in the error below
    // and a null result.
    cachedBoardPiece = provider && provider->HasBoardPieceOfType(BoardPieceType::HONEY)
                           ? provider->GetBoardPiece(BoardPieceType::HONEY)
                           : nullptr;
    if (!cachedBoardPiece) {
        Gemvale::Core::Debug::LogError("Error trying instantiate Condition Board Piece");
        return nullptr;
    }
    Engine::SceneObject* object = cachedBoardPiece->Host();
    object->SetName("BoardPieceWinCondition");
    object->SetParent(Host());
    // Inactive, since the cell serves as a sample and is not part of play.
    object->SetActive(false);
    return cachedBoardPiece;
}

ElementList QP_DestroyHoneyBoardPieceWinCondition::GetConditionTiles() {
    Match3BoardElement* piece = GetConditionTile();
    // Without a cell the list is empty, so callers don't meet a null entry.
    return piece ? ElementList{piece} : ElementList();
}

Engine::Sprite* QP_DestroyHoneyBoardPieceWinCondition::GetDisplayerThumbnail() {
    return ThumbnailOfConditionTile();
}

TileList QP_DestroyHoneyBoardPieceWinCondition::GetAllHoneyTilesOnboard() const {
    // Looks at the current board, which need not be the one this condition belongs to.
    BoardData* board = BoardData::Current();
    return board ? board->GetTilesByTileType(TileType::HONEY) : TileList();
}
