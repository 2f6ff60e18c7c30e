/*
 * Keeps a flat JSON object of settings in memory, between its file and the getters and setters.
 * The first access of either kind loads the store through Current; Find looks values up in it, and
 * Set and Delete mark it as changed. Nothing reaches the disk until Flush, and Reload drops the
 * store so that the next access reads path and file anew.
 */
#include "engine/system/Settings.h"

#include <algorithm>
#include <map>
#include <optional>

#include <nlohmann/json.hpp>

#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"

namespace Engine::Settings {
namespace {

using Json = nlohmann::json;

struct Store {
    std::string path = Files::Join(Files::PersistentFolder(), "settings.json");
    Json values = Json::object();
    bool isChanged = false;
    bool hasFailed = false;  // to be written

    Store() {
        const std::optional<std::string> text = Files::ReadText(path);
        // Only a missing file is a quiet fresh start; one that exists but can't be read goes on to
        // the checks below.
        if (!text && !Files::Exists(path)) return;
        // The false turns exceptions off: broken text gives a discarded value, which is no object.
        Json read = Json::parse(text.value_or(""), nullptr, false);
        // One nested list or object is enough to refuse the whole file.
        if (read.is_object() && std::ranges::none_of(read, &Json::is_structured)) {
            values = std::move(read);
            return;
        }
        const auto aside = Files::SetAside(path);
        Log::Error("The settings \"" + path + "\" are damaged and begin anew; the old ones are kept as \"" +
                   aside.value_or(path) + "\"");
    }
};

std::optional<Store> store;

Store& Current() {
    if (!store) store.emplace();
    return *store;
}

void Set(std::string_view key, Json value) {
    Json& stored = Current().values[std::string(key)];
    // JSON compares 1 and 1.0 as equal. Without the check of the type, a float set over an integer
    // would be dropped, and GetFloat would go on giving its default.
    if (stored == value && stored.type() == value.type()) return;
    stored = std::move(value);
    store->isChanged = true;
}

const Json* Find(std::string_view key) {
    const Json& values = Current().values;
    const auto found = values.find(std::string(key));
    return found == values.end() ? nullptr : &*found;
}

}  // namespace

int GetInt(std::string_view key, int byDefault) {
    const Json* value = Find(key);
    if (!value || !value->is_number_integer()) return byDefault;
    // Read as 64 bits first, so that 3000000000 gives the default and not a wrapped number.
    const auto number = value->get<std::int64_t>();
    return std::in_range<int>(number) ? static_cast<int>(number) : byDefault;
}

float GetFloat(std::string_view key, float byDefault) {
    const Json* value = Find(key);
    return value && value->is_number_float() ? value->get<float>() : byDefault;
}

std::string GetText(std::string_view key, std::string_view byDefault) {
    const Json* value = Find(key);
    return value && value->is_string() ? value->get<std::string>() : std::string(byDefault);
}

void SetInt(std::string_view key, int value) {
    Set(key, value);
}

// By way of its shortest text, so that the file says 0.1 and not 0.10000000149011612.
void SetFloat(std::string_view key, float value) {
    Set(key, ParseDouble(ToText(value)).value_or(0));
}

void SetText(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

bool Has(std::string_view key) {
    return Find(key) != nullptr;
}

void Delete(std::string_view key) {
    if (Current().values.erase(std::string(key)) > 0) store->isChanged = true;
}

void Flush() {
    if (!store || !store->isChanged) return;
    // Bytes that are no UTF-8 are replaced, where dump would otherwise throw.
    const std::string text = store->values.dump(4, ' ', false, Json::error_handler_t::replace);
    // After a failure isChanged stays true, so a later Flush tries again.
    store->isChanged = store->hasFailed = !Files::Write(store->path, text + "\n");
}

void FlushAgain() {
    if (store && store->hasFailed) Flush();
}

void Reload() {
    store.reset();
}

}  // namespace Engine::Settings
