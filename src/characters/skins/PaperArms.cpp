#include "characters/skins/PaperArms.h"

#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/Upright.h"
#include "engine/objects/SceneObject.h"
#include "engine/register/Register.h"

// After Upright has turned the paper.
REGISTER_CLASS(PaperArms, .Order(9100).Requires<Engine::SortingGroup>())

void PaperArms::OnLateUpdate() {
    const auto* paper = GetInParents<Engine::Upright>();
    Get<Engine::SortingGroup>()->SetEnabled(paper && paper->ShowsBack());
}
