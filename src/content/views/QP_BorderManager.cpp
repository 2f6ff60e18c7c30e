#include "content/views/QP_BorderManager.h"

#include "board/grid/ConfigurationSets.h"
#include "content/views/QP_BoardPieceViews.h"
#include "core/Debug.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Device.h"

REGISTER_CLASS(QP_BorderManager)
REGISTER_CLASS(QP_Match3ElementBorderNoneFilled)

Match3ElementBorder* QP_BorderManager::GetPrefab(Match3BoardPiece* boardPiece, BorderType type, BorderQuadrant quadrant,
                                                 bool isInnerPiece) {
    // One piece lies behind the whole cell.
    if (type == BorderType::None_Filled && quadrant != BorderQuadrant::TopLeft) return nullptr;
    return CreateBorder(boardPiece, type, quadrant, isInnerPiece);
}

Match3ElementBorder* QP_BorderManager::CreateBorder(Match3BoardPiece* boardPiece, BorderType type,
                                                    BorderQuadrant quadrant, bool isInnerPiece) {
    if (!borderContainer) {
        borderContainer = Engine::NewObject("BorderContainer", Host());
        borderContainer->SetPosition(borderContainerPositionOffset);
    }
    cachedBoardPieces.push_back(boardPiece);
    if (!borderSet) {
        Gemvale::Core::Debug::LogWarning(
            "You must provide a BorderSet or disable 'Enable Border Manager' check from Config Level");
        return nullptr;
    }
    for (const Match3ElementBorder* source : borderSet->GetAllPrefabs<Match3ElementBorder>()) {
        if (source->match3BorderType != type) continue;
        auto* border = Engine::Instantiate(source, borderContainer);
        border->SetBoardPiece(boardPiece);
        border->Host()->SetPosition(boardPiece->Host()->Position() + borderContainerPositionOffset);
        border->Host()->SetName(Engine::NameOf(type));
        border->Init(quadrant, isInnerPiece);
        if (auto* picture = border->GetInChildren<Engine::SpriteRenderer>()) {
            Engine::Fade(picture, 0, 0);
            picture->SetSortingLayer("GameBackground");
        }
        if (type == BorderType::None_Filled) elementBorderList.push_back(border);
        return border;
    }
    return nullptr;
}

void QP_BorderManager::EnableBorder(bool enable, float time) {
    if (!borderContainer) return;
    for (auto* picture : borderContainer->GetAllInChildren<Engine::SpriteRenderer>())
        Engine::Fade(picture, enable ? 1 : 0, time);
    for (const auto& cell : cachedBoardPieces) {
        if (!cell || cell->boardPieceType == BoardPieceType::EMPTY || !cell->view) continue;
        if (auto* floor = Engine::As<QP_DefaultBoardPieceView>(cell->view)) floor->EnableBackground(enable, time);
    }
}

// To see a board at once while a scene is built.
void QP_BorderManager::OnUpdate() {
    if (Engine::IsDebugBuild() && Engine::Input::KeyPressed(Engine::Key::G)) EnableBorder(true, 0.5f);
}
