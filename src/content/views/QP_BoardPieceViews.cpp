#include "content/views/QP_BoardPieceViews.h"

#include "core/Debug.h"
#include "elements/LayeredBoardPiece.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "services/GameObjectExtensions2.h"
#include "services/sound/SoundManager.h"

REGISTER_CLASS(QP_DefaultBoardPieceView)
REGISTER_CLASS(FloorLayersView)
REGISTER_CLASS(QP_HoneyBoardPieceView)
REGISTER_CLASS(QP_LayeredBoardPieceView)

namespace {

void FadePictures(Engine::SceneObject* object, bool shown, float time) {
    if (!object) return;
    for (auto* picture : object->GetAllInChildren<Engine::SpriteRenderer>(true))
        Engine::Fade(picture, shown ? 1 : 0, time);
}

}  // namespace

void QP_DefaultBoardPieceView::Init(Engine::Object* element, bool forceInit) {
    QP_View::Init(element, forceInit);
    viewRenderer = GetInChildren<Engine::SpriteRenderer>();
    bgAnimation = GetInChildren<Engine::ClipPlayer>();
    const auto* cell = dynamic_cast<Match3BoardPiece*>(element);
    const BoardCoord place = cell ? cell->BoardPosition() : BoardCoord();
    if (viewRenderer && otherPicture && (place.row + place.col) % 2 != 0) viewRenderer->SetSprite(otherPicture);
    if (cell) ShowCurrent(cell->GravityDirection);
    EnableBackground(false, 0);
}

void QP_DefaultBoardPieceView::ShowCurrent(TileMoveDirection direction) {
    using enum TileMoveDirection;
    if (current || !currentPrefab || direction == Bottom || direction == Count) return;
    current = GameObjectExtensions2::InstantiateOnParent(currentPrefab, Host());
    current->SetLocalEuler({0, 0, direction == Left ? 90 : direction == Right ? -90 : 0});
}

// Not over the board's edge, where the current ends.
bool QP_DefaultBoardPieceView::LeadsToNextCell() const {
    const auto* cell = dynamic_cast<const Match3BoardPiece*>(Owner());
    if (!cell) return false;
    using enum TileMoveDirection;
    const TileMoveDirection direction = cell->GravityDirection;
    const auto* next = cell->GetNeighbour(direction == Left    ? LinkType::Left
                                          : direction == Right ? LinkType::Right
                                                               : LinkType::Top);
    return next && !next->IsEmpty();
}

void QP_DefaultBoardPieceView::EnableBackground(bool enable, float time) {
    if (viewRenderer) Engine::Fade(viewRenderer, enable ? 1 : 0, time);
    if (current && enable) current->Find("Arrow")->SetActive(LeadsToNextCell());
    FadePictures(current, enable, time);
}

void QP_DefaultBoardPieceView::PlayBackground(const char* clip) {
    if (!bgAnimation) return;
    if (bgAnimation->IsPlaying()) bgAnimation->Stop();
    bgAnimation->Play(clip);
}

void QP_DefaultBoardPieceView::TurnTileDestroyed() {
    if (!bgAnimation) Gemvale::Core::Debug::LogError("errorr");
    PlayBackground("tileBGExplode");
}

void QP_DefaultBoardPieceView::TurnOnObjective() {
    PlayBackground("tileBG_On");
}
void QP_DefaultBoardPieceView::TurnOffObjective() {
    PlayBackground("tileBG_Off");
}

// Layers

void FloorLayersView::Init(Engine::Object* element, bool forceInit) {
    QP_DefaultBoardPieceView::Init(element, forceInit);
    for (int i = 0; i < int(AllLayers().size()); i++) {
        if (AllLayers()[i]) AllLayers()[i]->SetActive(i < CellHealth() - 1);
    }
}

void FloorLayersView::EnableBackground(bool enable, float time) {
    QP_DefaultBoardPieceView::EnableBackground(enable, time);
    for (const auto& layer : AllLayers()) FadePictures(layer, enable, time);
}

int FloorLayersView::CellHealth() const {
    const auto* cell = dynamic_cast<Match3BoardElement*>(Owner());
    return cell ? cell->Health() : 0;
}

Engine::SceneObject* FloorLayersView::LayerAt(int index) const {
    return index >= 0 && index < int(AllLayers().size()) ? static_cast<Engine::SceneObject*>(AllLayers()[index])
                                                         : nullptr;
}

void FloorLayersView::ShowNewLayer() {
    Engine::SceneObject* layer = LayerAt(CellHealth() - 2);
    if (!layer) return;
    layer->SetActive(true);
    layer->SetLocalScale(1);
}

void FloorLayersView::HideLostLayer() {
    if (!Owner()) return;
    if (destroyEffect) {
        GameObjectExtensions2::InstantiateOnParent(destroyEffect, Host())->SetLocalPosition({0, 0, 0.065f});
    }
    if (Engine::SceneObject* layer = LayerAt(CellHealth() - 1)) {
        layer->SetLocalScale(0);
        layer->SetActive(false);
    }
}

void QP_HoneyBoardPieceView::PutHoney() {
    ShowNewLayer();
    if (animation) animation->Play();
}

void QP_HoneyBoardPieceView::RemoveHoney() {
    SoundManager::Play(SoundEvents::TILE_HONEY_MATCH);
    HideLostLayer();
}

void QP_LayeredBoardPieceView::OnCreate() {
    FloorLayersView::OnCreate();
    LayeredBoardPiece::OnBoardPieceLayerDestroyed.Add(this, &QP_LayeredBoardPieceView::HandleOnLayerDestroyed);
}

void QP_LayeredBoardPieceView::HandleOnLayerDestroyed(Match3BoardPiece* cell, int /*health*/) {
    if (cell != Owner()) return;
    SoundManager::Play(sound);
    HideLostLayer();
}
