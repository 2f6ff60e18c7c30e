/*
 * Saves records as encrypted JSON, in a file or under a key of the settings, and loads them again.
 * Saving drops absent members, writes the JSON, encrypts it and turns it into Base64; loading goes
 * the same way back and hands the JSON to the caller's fill. Outside the content folder, a text
 * that can't be read is set aside and the load returns false, as it does when there is no record.
 * A missing secret key throws before that, so readable data is not set aside for want of it.
 */
#include "services/state/DataStore.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/content/Resources.h"
#include "engine/system/Crypto.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "services/state/ServiceKeys.h"

namespace CryptoTools {

namespace {

// The block size of AES; the vector stands in front of the encrypted bytes.
constexpr std::size_t vectorSize = 16;

void CheckPassPhrase(std::string_view passPhrase) {
    // size() counts bytes, so 16 letters of which one takes two bytes in UTF-8 are refused.
    if (passPhrase.size() != 16) throw std::invalid_argument("a pass phrase has 16 characters");
}

}  // namespace

std::string EncryptText(std::string_view text, std::string_view passPhrase) {
    CheckPassPhrase(passPhrase);
    // A fresh vector each time, so the same text saved twice gives different results; they can't
    // be compared to find a change.
    const std::string vector = Engine::Crypto::RandomBytes(vectorSize);
    return Engine::Crypto::ToBase64(vector + Engine::Crypto::EncryptAes(text, passPhrase, vector));
}

std::string DecryptText(std::string_view text, std::string_view passPhrase) {
    CheckPassPhrase(passPhrase);
    const auto bytes = Engine::Crypto::FromBase64(Engine::Trim(text));
    // The vector and at least one block have to be there, 32 bytes together.
    if (!bytes || bytes->size() < 2 * vectorSize) throw std::runtime_error("this is no encrypted text");
    // Only a view, so bytes has to live until the decryption is done.
    const std::string_view all = *bytes;
    auto plain = Engine::Crypto::DecryptAes(all.substr(vectorSize), passPhrase, all.substr(0, vectorSize));
    if (!plain) throw std::runtime_error("the text can't be decrypted");
    // These three bytes are the UTF-8 byte order mark, which is no part of the JSON.
    if (plain->starts_with("\xEF\xBB\xBF")) plain->erase(0, 3);
    return *plain;
}

}  // namespace CryptoTools

namespace DataStore {

namespace {

// Files of this folder are content, for those who author it.
constexpr std::string_view resourcesPath = "Assets/Data/Resources";

// Without its key nothing may be read: what can't be decrypted would be taken for damaged.
std::string SecretKey() {
    std::string key = ServiceKeys::Get("DataStore");
    if (key.empty()) throw std::logic_error("Data/ServiceKeys has no key for the DataStore");
    return key;
}

std::string WithoutEnding(const std::string& path) {
    // "Shop.txt" becomes "Shop"; without a dot rfind gives npos and the whole path stays.
    return path.substr(0, path.rfind('.'));
}

// Reading a text then leaves the record's member as it is.
Engine::Json WithoutAbsent(const Engine::Json& json) {
    if (!json.is_structured()) return json;
    Engine::Json result = json.is_array() ? Engine::Json::array() : Engine::Json::object();
    for (const auto& [name, value] : json.items()) {
        if (json.is_array()) {
            // Nulls stay in arrays, where dropping one would shift those behind it: [1, null, 2]
            // is unchanged, while {"a": null, "b": 1} becomes {"b": 1}.
            result.push_back(WithoutAbsent(value));
        } else if (!value.is_null()) {
            result[name] = WithoutAbsent(value);
        }
    }
    return result;
}

void ComplainDamaged(const std::string& what, const std::string& where, const std::exception& error) {
    Engine::Log::Error("[DataStore] \"" + what + "\" can't be read and begins anew; the old one is kept as \"" + where +
                       "\": " + error.what());
}

}  // namespace

std::string Serialize(const Engine::Json& json) {
    return CryptoTools::EncryptText(Engine::WriteJson(WithoutAbsent(json)), SecretKey());
}

void Detail::Deserialize(std::string_view text, const Fill& fill) {
    // With an empty text fill is not called, and the record keeps what it had.
    if (!text.empty()) fill(Engine::ParseJson(CryptoTools::DecryptText(text, SecretKey())));
}

bool SaveIntoDisk(const Engine::Json& json, const std::string& path) {
    const bool isContent = Engine::Files::FolderOf(path) == resourcesPath;
    // Content gets the ending ".txt" whatever was asked for: "Shop.json" in that folder is written
    // as "Shop.txt".
    return Engine::Files::Write(isContent ? WithoutEnding(path) + ".txt" : path, Serialize(json));
}

void SaveIntoPlayerPrefs(const Engine::Json& json, const std::string& key) {
    Engine::Settings::SetText(key, Serialize(json));
    Engine::Settings::Flush();
}

bool Detail::LoadFromDisk(const std::string& path, const Fill& fill) {
    if (Engine::Files::FolderOf(path) == resourcesPath) {
        const auto* content = Engine::Load<Engine::TextAsset>(WithoutEnding(Engine::Files::NameOf(path)));
        // Stands outside any try, so damaged content throws to the caller and nothing is set
        // aside.
        if (content) Deserialize(content->text, fill);
        return content;
    }
    const auto text = Engine::Files::ReadText(path);
    // What is there and can't be read is no new player's start either.
    if (!text && !Engine::Files::Exists(path)) return false;
    // Called only for its exception. Inside the try a missing key would pass for damage, and a
    // good file would be set aside.
    SecretKey();
    try {
        // An unreadable or empty file goes the way of a damaged one, through the catch below.
        if (!text || text->empty()) throw std::runtime_error("there is nothing in it");
        Deserialize(*text, fill);
        return true;
    } catch (const std::exception& error) {
        // If the file could not be moved, the message names its old path.
        ComplainDamaged(path, Engine::Files::SetAside(path).value_or(path), error);
        return false;
    }
}

bool Detail::LoadFromPlayerPrefs(const std::string& key, const Fill& fill) {
    const std::string text = Engine::Settings::GetText(key);
    if (text.empty()) return false;
    SecretKey();
    try {
        // An exception from fill lands in the same catch, so a record that fill refuses is set
        // aside too.
        Deserialize(text, fill);
        return true;
    } catch (const std::exception& error) {
        // Takes the first free number, so earlier copies survive: if "_damaged1" exists, this one
        // becomes "_damaged2".
        int number = 1;
        while (Engine::Settings::Has(key + "_damaged" + std::to_string(number))) number++;
        const std::string aside = key + "_damaged" + std::to_string(number);
        // The copy is written before the original is deleted.
        Engine::Settings::SetText(aside, text);
        Engine::Settings::Delete(key);
        Engine::Settings::Flush();
        ComplainDamaged(key, aside, error);
        return false;
    }
}

}  // namespace DataStore
