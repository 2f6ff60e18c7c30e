#include "levelio/FileController.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Gemvale::Serialization {

using Engine::Json;

namespace {

constexpr double largestNumber = 10'000'000;

bool HasHugeNumber(const Json& json) {
    if (json.is_structured()) return std::any_of(json.begin(), json.end(), HasHugeNumber);
    return json.is_number() && !(std::abs(json.get<double>()) <= largestNumber);
}

// Caps are only compared. The map of further members is looked at when it is applied.
bool IsUnbounded(const std::string& key) {
    return key == "mib" || key == "mit" || key == "noe" || key == "maxInBoard" || key == "maxPerMove" || key == "ep";
}

// As the reader finds members.
bool IsSameKey(const std::string& a, const std::string& b) {
    return std::ranges::equal(a, b,
                              [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

void RefuseTaken(const Json& json, const Json& taken) {
    if (!HasHugeNumber(json)) return;
    if (json.is_number()) throw Engine::ContentError(json.dump() + " is too large a number");
    if (json.type() != taken.type() || taken.empty()) return;
    if (json.is_array()) {
        // Empty items may have been dropped.
        for (std::size_t i = 0; i < json.size(); i++) RefuseTaken(json[i], taken[std::min(i, taken.size() - 1)]);
        return;
    }
    for (const auto& [key, value] : json.items()) {
        for (const auto& [name, member] : taken.items()) {
            if (IsSameKey(key, name) && !IsUnbounded(name)) RefuseTaken(value, member);
        }
    }
}

// Leaves out what is absent. The map of further members stays as it is.
void Tidy(Json& json) {
    if (json.is_object()) {
        Json tidy = Json::object();
        for (auto& [key, value] : json.items()) {
            if (value.is_null() || (value.is_string() && value.get_ref<const std::string&>().empty())) continue;
            if (key != "ep") Tidy(value);
            tidy[key] = std::move(value);
        }
        json = std::move(tidy);
    } else if (json.is_array()) {
        for (Json& one : json) Tidy(one);
    }
}

}  // namespace

bool FileController::Read(const std::string& text, void* value, const Engine::TypeInfo& type) {
    try {
        ReadJson(Engine::ParseJson(text), value, type);
        return true;
    } catch (const std::exception& error) {
        Engine::Log::Error(std::string("[FileController] Error in deserialization = ") + error.what());
        return false;
    }
}

void FileController::ReadJson(const Json& json, void* value, const Engine::TypeInfo& type) {
    Engine::ReadOptions options;
    options.knownEnums = true;
    Engine::ReadValue(value, type, json, options);
    RefuseHugeNumbers(json, [&] { return Engine::ValueToJson(value, type); });
}

void FileController::RefuseHugeNumbers(const Json& json, const std::function<Json()>& writeBack) {
    if (HasHugeNumber(json)) RefuseTaken(json, writeBack());
}

std::string FileController::Write(const Engine::Record& record) {
    Json json = Engine::ToJson(&record, *Engine::Register::Find(typeid(record)));
    Tidy(json);
    return Engine::WriteJson(json);
}

std::string FileController::LoadDataInPath(const std::string& directoryPath, const std::string& fileName) {
    const std::string path = Engine::Files::Join(directoryPath, fileName);
    const auto text = Engine::Files::ReadText(path);
    if (!text && Engine::Files::Exists(path)) Engine::Log::Error("[FileController] The file can't be read: " + path);
    return text.value_or("");
}

void FileController::SaveDataInPath(const std::string& directoryPath, const std::string& fileName,
                                    const std::string& data) {
    if (directoryPath.empty() || fileName.empty()) {
        Engine::Log::Error("[FileController] Empty directoryPath or fileName when saving");
        return;
    }
    Engine::Files::Write(Engine::Files::Join(directoryPath, fileName), data);
}

void FileController::SaveJsonInPath(const std::string& path, const Engine::Record* record) {
    if (path.empty()) {
        Engine::Log::Error("[FileController] Empty path when saving");
    } else if (record) {
        Engine::Files::Write(path, Write(*record));
    }
}

void FileController::SaveJsonInPath(const std::string& directoryPath, const std::string& fileName,
                                    const Engine::Record* record) {
    if (record) SaveDataInPath(directoryPath, fileName, Write(*record));
}

void FileController::SaveJsonInExternalPath(const std::string& fileName, const Engine::Record* record) {
    SaveJsonInPath(JSON_PERSISTENT_FULL_PATH(), Engine::Files::NameOf(fileName), record);
}

std::string FileController::JSON_PERSISTENT_FULL_PATH() {
    return Engine::Files::PersistentFolder() + "/Json/";
}

}  // namespace Gemvale::Serialization
