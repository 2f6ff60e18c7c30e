#pragma once

#include <boost/describe/class.hpp>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Object.h"
#include "engine/objects/SceneObject.h"
#include "engine/register/Types.h"

namespace Engine {

// A piece of authored content that is no scene object: a configuration asset, a picture, a clip, a font. A class of
// one's own derives from it, is registered, and can be written as JSON: {"class": "BoardConfiguration", ...}.
class Asset : public Object {
public:
    virtual void OnEnable() {}  // after its members were read or copied

    std::string Name() const override { return name; }
    void SetName(std::string value) { name = std::move(value); }
    // Its path below the content folder, without ending; empty for one made by code.
    const std::string& Path() const { return path; }

private:
    friend class ResourceStore;
    std::string name;
    std::string path;
};

// Any text file of the content.
class TextAsset : public Asset {
public:
    std::string text;

    BOOST_DESCRIBE_CLASS(TextAsset, (Asset), (text), (), ())
};

using Template = SceneObject;

// Gives the content at a path ("Popups/Map/TasksPopup"): a template (SceneObject), the component on a template's root,
// or an asset. None when it is missing, without a message. Until released it is the same object each time.
Object* LoadObject(std::string_view path, const ClassInfo& type);
SceneObject* LoadTemplate(std::string_view path);
template <class T>
T* Load(std::string_view path) {
    if constexpr (std::is_same_v<T, SceneObject>) {
        return LoadTemplate(path);
    } else {
        return static_cast<T*>(LoadObject(path, *ClassSlot<T>::info));
    }
}

namespace Resources {
bool Exists(std::string_view path);
// The paths below a folder, sorted, without endings.
std::vector<std::string> List(std::string_view folder);
// Frees the memory of what is heavy and not in use, pictures above all; called when scenes change. Templates and
// configuration are small and stay.
void ReleaseUnused();
void AddReleaser(std::function<void()> releaser);

// Where content is looked for, first one first. The build's rendered pictures and sounds are such a folder too.
void SetFolders(const std::vector<std::string>& folders);
const std::vector<std::string>& Folders();
// Content that comes and goes while the game runs. It never takes the place of what is there already. What was loaded
// from a removed folder stays, unless it is to be freed.
void AddFolder(const std::string& folder);
void RemoveFolder(const std::string& folder, bool freeLoaded);
// The folders that come with the program: "generated", which the build makes, and "assets", which people write.
std::vector<std::string> ShippedFolders();
// The file of a path with its ending ("Fonts/Quicksand-Bold.ttf"); empty when missing or when it would leave the
// folders.
std::string FileOf(std::string_view path);
bool IsSafePath(std::string_view path);  // no "..", no absolute path, no drive

// Lets a kind of asset be loaded from files of its own. The function gives a new asset, or none when there is no such
// file; a broken file is a logged error and none.
using Loader = Object* (*)(const std::string& path);
void AddLoader(const ClassInfo& type, Loader loader);
}  // namespace Resources

template <class T>
std::vector<T*> LoadAll(std::string_view folder) {
    std::vector<T*> found;
    for (const std::string& path : Resources::List(folder)) {
        if (T* one = Load<T>(path)) found.push_back(one);
    }
    return found;
}

Object* CreateAssetObject(const ClassInfo& type);
Object* CopyAsset(const Asset* source);
template <class T>
T* CreateAsset() {
    return static_cast<T*>(CreateAssetObject(*ClassSlot<T>::info));
}
template <class T>
T* Copy(const T* source) {
    return static_cast<T*>(CopyAsset(source));
}

}  // namespace Engine
