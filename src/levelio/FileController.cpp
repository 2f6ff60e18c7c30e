#include "levelio/FileController.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Gemvale::Serialization {

using Engine::Json;

namespace {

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
    options.largestNumber = LargestNumber;
    Engine::ReadValue(value, type, json, options);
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
