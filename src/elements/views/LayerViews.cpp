/*
 * Shows an element's health as a number and tints its sprite when it is hit or destroyed. The
 * overrides call their base first; the layer views then rewrite the text from the owner's
 * Health(), and the cell views start colour tweens through FlashTo.
 */
#include "elements/views/LayerViews.h"

#include "core/Debug.h"
#include "elements/Match3BoardElement.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/WorldText.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::BoardComponent {

REGISTER_CLASS(StrechyLayerTileView)
REGISTER_CLASS(LayerBoardPieceView)
REGISTER_CLASS(TestPieceView)

namespace {

// Without a text, or with an owner that is no Match3BoardElement, nothing changes and the old text
// stays. A health of 2 is written as "2".
void UpdateHealthText(Engine::WorldText* text, Engine::Object* owner) {
    const auto* element = dynamic_cast<Match3BoardElement*>(owner);
    if (text && element) text->SetText(std::to_string(element->Health()));
}

// Tweens to the colour within 0.2 seconds and leaves it there; a missing renderer is passed over.
void FlashTo(Engine::SpriteRenderer* renderer, const Engine::Colour& colour) {
    if (renderer) Engine::ColourTo(renderer, colour, 0.2f).SetEase(Engine::Ease::InBounce);
}

}  // namespace

void StrechyLayerTileView::Init(Engine::Object* element, bool forceInit) {
    StrechyTileView::Init(element, forceInit);
    UpdateHealthText(layerText, owner);
}

void StrechyLayerTileView::Hit(Engine::Object* sourceDestroy, EndCallback endCallback) {
    StrechyTileView::Hit(sourceDestroy, std::move(endCallback));
    // Comes after the base call, so the number is the health as it stands once that has returned.
    UpdateHealthText(layerText, owner);
}

void LayerBoardPieceView::Init(Engine::Object* element, bool forceInit) {
    View::Init(element, forceInit);
    // Fetched here and not at creation: until Init has run, viewRenderer is null and FlashTo does
    // nothing.
    viewRenderer = Get<Engine::SpriteRenderer>();
    if (viewRenderer) initialColor = viewRenderer->Colour();
    UpdateHealthText(layerText, owner);
}

void LayerBoardPieceView::Hit(Engine::Object* sourceDestroy, EndCallback endCallback) {
    View::Hit(sourceDestroy, std::move(endCallback));
    FlashTo(viewRenderer, HitColor);
    UpdateHealthText(layerText, owner);
}

void LayerBoardPieceView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
    View::DestroyView(sourceDestroy, useEffect, std::move(endCallback));
    FlashTo(viewRenderer, DestroyedColor);
    UpdateHealthText(layerText, owner);
    // Reported while the colour tween has only just begun; whoever listens doesn't wait for its
    // 0.2 seconds.
    RaiseOnDestroyViewFinished();
}

void TestPieceView::Init(Engine::Object* element, bool forceInit) {
    View::Init(element, forceInit);
    viewRenderer = Get<Engine::SpriteRenderer>();
    if (viewRenderer) initialColor = viewRenderer->Colour();
}

void TestPieceView::Hit(Engine::Object* sourceDestroy, EndCallback endCallback) {
    View::Hit(sourceDestroy, std::move(endCallback));
    Debug::LogError("hit ");
    FlashTo(viewRenderer, HitColor);
}

void TestPieceView::DestroyView(Engine::Object* sourceDestroy, bool useEffect, EndCallback endCallback) {
    View::DestroyView(sourceDestroy, useEffect, std::move(endCallback));
    // There is no animation to wait for, so the view is finished straight away.
    RaiseOnDestroyViewFinished();
}

}  // namespace Gemvale::Core::BoardComponent
