/*
 * Flies the head in a curve from the start of the traveller on the same object to its end, then
 * shows the impact there.
 */
#include "content/play/BonusStreak.h"

#include "elements/bonus/FinalPartySpawnComboTraveller.h"
#include "engine/objects/Scene.h"
#include "engine/tween/Tween.h"

REGISTER_CLASS(BonusStreak)

void BonusStreak::OnStart() {
    const auto* traveller = Get<FinalPartySpawnComboTraveller>();
    if (!traveller || !head) return;
    const Engine::Vector3 from = traveller->fromPosition;
    // The start's depth is kept, so the flight stays in one plane.
    const Engine::Vector3 to(traveller->toPosition.x, traveller->toPosition.y, from.z);
    const Engine::Vector3 way = to - from;
    const float side = way.x < 0 ? -bend : bend;
    // The way turned by a quarter gives the offset to the side. With a bend of 0.15 a way of (4,
    // 0) and one of (-4, 0) both pass 0.6 above their midpoint, as the sign of side follows that
    // of way.x.
    const Engine::Vector3 middle = (from + to) * 0.5f + Engine::Vector3(-way.y, way.x, 0) * side;
    head->SetPosition(from);
    head->SetActive(true);
    Engine::Path(head, {from, middle, to}, duration, Engine::PathKind::CatmullRom)
        .SetEase(Engine::Ease::InSine)
        .OnComplete({this, [this, to] {
                         if (!impact) return;
                         impact->SetPosition(to);
                         impact->SetActive(true);
                     }});
}
