#pragma once

#include <memory>

#include "engine/content/Resources.h"

// Assets that code has made, with CreateAsset or Copy, belong to the scene: they end with it, or earlier by Destroy.
// Those made before the first scene stay until the game is reset.
namespace Engine::MadeAssets {

void Add(Asset* asset);
bool Remove(const Object* asset);  // false when it is none of them
void FreeThoseOfScene();

// For what has to outlive its scene.
template <class T>
std::unique_ptr<T> TakeOver(T* asset) {
    Remove(asset);
    return std::unique_ptr<T>(asset);
}

}  // namespace Engine::MadeAssets
