/*
 * Keeps the ids of the steps already reported as a JSON array in the settings and reports a step
 * only when its id is not yet there.
 */
#include "services/outside/FTUELogger.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/register/JsonText.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "services/outside/Analytics.h"

namespace {

constexpr const char* storedKey = "FTUEAnalyticsEvents";

}  // namespace

void FTUELogger::LogFTUEAnalytic(const std::string& id) {
    if (id.empty()) return;
    try {
        const std::string stored = Engine::Settings::GetText(storedKey);
        Engine::Json ids = stored.empty() ? Engine::Json::array() : Engine::ParseJson(stored);
        if (std::ranges::find(ids, Engine::Json(id)) != ids.end()) return;
        ids.push_back(id);
        // Stored before anything is sent, so a step counts as reported even when there is no
        // analytics to take it.
        Engine::Settings::SetText(storedKey, Engine::WriteJson(ids));
        if (auto* analytics = Analytics::Instance()) {
            // The id is already in the list, so the number is its place counted from one: a third
            // step "shop" goes out as "003_shop".
            analytics->LogFtueInteraction(Engine::Format("{0:d3}_{1}", int(ids.size()), id));
        }
    } catch (const std::exception& fault) {
        Engine::Log::Exception(fault);
    }
}
