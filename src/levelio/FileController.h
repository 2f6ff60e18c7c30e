#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/register/Types.h"
#include "engine/system/Files.h"

namespace Gemvale::Serialization {

// Reads and writes records as JSON text, after the rules of level files: short keys, no nulls, and a "$type" as first
// key where a record is of another class than was declared.
namespace FileController {

bool Read(const std::string& text, void* value, const Engine::TypeInfo& type);
// The same for what has been parsed already; a fault is thrown as an Engine::ContentError.
void ReadJson(const Engine::Json& json, void* value, const Engine::TypeInfo& type);
std::string Write(const Engine::Record& record);

// A text that doesn't fit the record gives none and one line in the log.
template <class T>
std::shared_ptr<T> Deserialize(const std::string& text) {
    std::shared_ptr<T> record;
    return Read(text, &record, Engine::TypeOf<std::shared_ptr<T>>()) ? record : nullptr;
}
template <class T>
std::string Serialize(const T& record) {
    return Write(record);
}

// More than any level needs; beyond it the sums of game code could overflow.
constexpr double LargestNumber = 10'000'000;

// Where the player's own files of this kind lie.
std::string JSON_PERSISTENT_FULL_PATH();

std::string LoadDataInPath(const std::string& directoryPath, const std::string& fileName);
template <class T>
std::shared_ptr<T> LoadJsonInPath(const std::string& directoryPath, const std::string& fileName) {
    const std::string text = LoadDataInPath(directoryPath, fileName);
    return text.empty() ? nullptr : Deserialize<T>(text);
}
template <class T>
std::shared_ptr<T> LoadJsonInPath(const std::string& path) {
    return LoadJsonInPath<T>(Engine::Files::FolderOf(path), Engine::Files::NameOf(path));
}
// A name never leads out of the player's folder.
template <class T>
std::shared_ptr<T> LoadJsonInExternalPath(const std::string& fileName) {
    return LoadJsonInPath<T>(JSON_PERSISTENT_FULL_PATH(), Engine::Files::NameOf(fileName));
}

void SaveDataInPath(const std::string& directoryPath, const std::string& fileName, const std::string& data);
void SaveJsonInPath(const std::string& directoryPath, const std::string& fileName, const Engine::Record* record);
void SaveJsonInPath(const std::string& path, const Engine::Record* record);
void SaveJsonInExternalPath(const std::string& fileName, const Engine::Record* record);

}  // namespace FileController
}  // namespace Gemvale::Serialization
