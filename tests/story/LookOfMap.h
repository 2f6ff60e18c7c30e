#pragma once

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "characters/Character.h"
#include "characters/skins/SkinData.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "services/state/Savegame.h"

// What lasts on the map: which pictures are shown, who is there in what, and whom the popups show.
struct LookOfMap {
    static LookOfMap Now() {
        std::set<std::string> seen;
        for (const auto* card : Engine::FindAll<Engine::SpriteRenderer>()) {
            if (!card->Enabled() || !card->Sprite() || card->GetInParents<Character>()) continue;
            std::string path = card->Sprite()->Name();
            for (const auto* above = card->Host(); above; above = above->Parent()) path += " < " + above->Name();
            seen.insert(path);
        }
        for (const Character* person : Engine::FindAll<Character>()) {
            seen.insert(person->Name() + " in " + person->Data()->GetCurrentSkinData()->Name());
        }
        const Savegame& saved = Savegame::Current();
        seen.insert(saved.unmaskedAreas.begin(), saved.unmaskedAreas.end());
        for (const auto& companion : {saved.storyProgressMainCompanion, saved.storyProgressSecondaryCompanion}) {
            seen.insert("with " + companion.characterPersistentId.value_or("nobody"));
        }
        return {seen};
    }

    // What only one of the two has.
    std::vector<std::string> DifferencesFrom(const LookOfMap& other) const {
        std::vector<std::string> differences;
        std::ranges::set_symmetric_difference(seen, other.seen, std::back_inserter(differences));
        return differences;
    }

    std::set<std::string> seen;
};
