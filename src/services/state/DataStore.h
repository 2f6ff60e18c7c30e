#pragma once

#include <functional>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

#include "engine/register/JsonText.h"

// AES with a pass phrase of 16 characters. The text is Base64 of a fresh random vector and what it begins.
namespace CryptoTools {

std::string EncryptText(std::string_view text, std::string_view passPhrase);
// Throws when the text was not made with this pass phrase.
std::string DecryptText(std::string_view text, std::string_view passPhrase);

}  // namespace CryptoTools

// Keeps registered records of any class as encrypted JSON, in a file or among the settings.
namespace DataStore {

std::string Serialize(const Engine::Json& json);
template <class T>
std::string Serialize(const T& record);
// Members that the text doesn't name keep their values. All or nothing: a text that can't be read throws and leaves the
// record as it was.
template <class T>
void Deserialize(std::string_view text, T& record);

// What can't be written is logged; the old file then stays as it was.
bool SaveIntoDisk(const Engine::Json& json, const std::string& path);
template <class T>
bool SaveIntoDisk(const T& record, const std::string& path);
void SaveIntoPlayerPrefs(const Engine::Json& json, const std::string& key);
template <class T>
void SaveIntoPlayerPrefs(const T& record, const std::string& key);

// False, and the record as it was, when there is nothing to load. A damaged text is set aside under another name and
// counts as nothing, so that the game can start and nothing is lost for good.
template <class T>
bool LoadFromDisk(const std::string& path, T& record);
template <class T>
bool LoadFromPlayerPrefs(const std::string& key, T& record);

namespace Detail {

using Fill = std::function<void(const Engine::Json&)>;
void Deserialize(std::string_view text, const Fill& fill);
bool LoadFromDisk(const std::string& path, const Fill& fill);
bool LoadFromPlayerPrefs(const std::string& key, const Fill& fill);

// A wrong value in the middle would leave half of a text behind, so another record stands the test first.
template <class T>
Fill FillerOf(T& record) {
    return [&record](const Engine::Json& json) {
        T trial;
        Engine::Populate(trial, json);
        Engine::Populate(record, json);
    };
}

}  // namespace Detail

template <class T>
std::string Serialize(const T& record) {
    return Serialize(Engine::ToJson(record));
}
template <class T>
void Deserialize(std::string_view text, T& record) {
    Detail::Deserialize(text, Detail::FillerOf(record));
}
template <class T>
bool SaveIntoDisk(const T& record, const std::string& path) {
    return SaveIntoDisk(Engine::ToJson(record), path);
}
template <class T>
void SaveIntoPlayerPrefs(const T& record, const std::string& key) {
    SaveIntoPlayerPrefs(Engine::ToJson(record), key);
}
template <class T>
bool LoadFromDisk(const std::string& path, T& record) {
    return Detail::LoadFromDisk(path, Detail::FillerOf(record));
}
template <class T>
bool LoadFromPlayerPrefs(const std::string& key, T& record) {
    return Detail::LoadFromPlayerPrefs(key, Detail::FillerOf(record));
}

}  // namespace DataStore
