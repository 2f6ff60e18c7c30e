/*
 * Shows the curtain and hands it onComplete, so the sequence waits for it.
 */
#include "story/nodes/CurtainNodes.h"

#include "flow/uikit/UICurtain.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(CurtainInNode)
REGISTER_CLASS(CurtainNode)
REGISTER_CLASS(CurtainOutNode)

void CurtainInNode::PlayImp(Engine::Action onComplete) {
    const MapFSM* map = MapFSM::Instance();
    UICurtain* curtain = map ? map->Curtain() : nullptr;
    if (!curtain) return onComplete();
    // The duration is virtual: 2 seconds here, CurtainNode's own there.
    curtain->Show(textId, ImmediateDuration(), std::move(onComplete));
}
