/*
 * Replaces the shared materials of the renderers below one object by name. OnCreate turns the
 * authored pairs into a map, which Swap needs filled; a renderer whose material isn't in it keeps
 * what it has.
 */
#include "story/items/MaterialSwapper.h"

#include "engine/drawing/MeshStandIn.h"
#include "engine/system/Format.h"

REGISTER_CLASS(MaterialSwapper)
REGISTER_CLASS(MaterialSwapper::MaterialSwap, .As("MaterialSwapper+MaterialSwap"))

void MaterialSwapper::OnCreate() {
    for (const MaterialSwap& swap : swaps) {
        // Of two pairs whose source has the same name, the later one counts.
        if (swap.fromMaterial) materials[swap.fromMaterial->Name()] = swap.toMaterial;
    }
}

void MaterialSwapper::Swap() {
    if (!parentObject) return;
    for (auto* renderer : parentObject->GetAllInChildren<Engine::MeshRenderer>(true)) {
        if (!renderer->SharedMaterial()) continue;
        const auto replacement = materials.find(CleanedMaterialName(renderer->SharedMaterial()->Name()));
        if (replacement != materials.end()) renderer->SetSharedMaterial(replacement->second);
    }
}

std::string MaterialSwapper::CleanedMaterialName(std::string name) {
    constexpr std::string_view Mark = "(Instance)";
    // "Wood (Instance) (Instance)" loses both marks, and then the blanks left at its end, which
    // gives "Wood".
    for (auto at = name.find(Mark); at != std::string::npos; at = name.find(Mark, at)) name.erase(at, Mark.size());
    return std::string(Engine::Trim(name));
}
