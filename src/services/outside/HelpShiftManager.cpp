/*
 * Puts a manager in front of a replaceable help desk client, whose own methods mostly just write
 * to the integrations log. A player's first request goes through Ready, which calls Initialize;
 * that sets a flag in the settings by which OnStart installs the client at later starts. Unread
 * counts come back from a client as text, are parsed and then raised through
 * OnReceiveNotificationCount.
 */
#include "services/outside/HelpShiftManager.h"

#include <nlohmann/json.hpp>

#include "engine/register/JsonText.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "services/outside/IntegrationsLog.h"
#include "services/state/ServiceKeys.h"

REGISTER_CLASS(HelpShiftManager)

namespace {

// Built on first use, so there is a client however early Current is called.
std::unique_ptr<HelpDeskClient>& Client() {
    static std::unique_ptr<HelpDeskClient> client = std::make_unique<HelpDeskClient>();
    return client;
}

void Note(const std::string& what) {
    WriteToIntegrationsLog("Help desk: " + what);
}

}  // namespace

HelpDeskClient& HelpDeskClient::Current() {
    return *Client();
}
// The former client is destroyed here, so no reference from Current may be kept across this call.
// The new one must not be null, because Current dereferences it.
void HelpDeskClient::Use(std::unique_ptr<HelpDeskClient> client) {
    Client() = std::move(client);
}

bool HelpDeskClient::Install(const std::string&, const std::string&, const std::string&) {
    Note("installed");
    return true;
}
void HelpDeskClient::Login(const std::string& id, const std::string&) {
    Note("login of \"" + id + "\"");
}
void HelpDeskClient::UpdateMetaData(const Engine::Json& data) {
    Note("player " + Engine::WriteJson(data));
}
void HelpDeskClient::ShowConversation() {
    Note("conversation");
    if (showClosedDesk) showClosedDesk();
}
void HelpDeskClient::ShowFaqs() {
    Note("questions and answers");
}
// The callback is dropped uncalled, so a caller must not wait for an answer.
void HelpDeskClient::RequestUnreadMessagesCount(bool, std::function<void(const std::string&)>) {}

void HelpShiftManager::OnStart() {
    // Installing comes first, because RequestUnreadMessagesCount returns at once while nothing is
    // installed.
    if (!installed && NeedInitializeOnAwake()) Initialize();
    RequestUnreadMessagesCount(true);
}

void HelpShiftManager::Initialize() {
    installed = HelpDeskClient::Current().Install(ServiceKeys::Get(androidApiKey), ServiceKeys::Get(DOMAIN),
                                                  ServiceKeys::Get(androidAppId));
    if (installed) {
        Engine::Log::Info("[HelpShiftManager] Initialized");
        UpdateMetaData();
    }
    // Set even when Install has failed, so the next start tries again.
    Engine::Settings::SetInt(HELPSHIFT_KEY, 1);
}

bool HelpShiftManager::Ready() {
    if (!installed) Initialize();
    return installed;
}

void HelpShiftManager::ShowConversation() {
    if (!Ready()) return;
    HelpDeskClient::Current().ShowConversation();
    // Opening the conversation counts as reading it, and the listeners are told so.
    SetUnreadNotificationCount(0);
}

void HelpShiftManager::ShowFaqs() {
    if (Ready()) HelpDeskClient::Current().ShowFaqs();
}

void HelpShiftManager::RequestUnreadMessagesCount(bool isAsync) {
    if (!installed) return;
    // The answer may come after the manager is gone, so the callback holds a Ref and checks it.
    HelpDeskClient::Current().RequestUnreadMessagesCount(
        isAsync, [self = Engine::Ref<HelpShiftManager>(this)](const std::string& count) {
            if (self) self->didReceiveUnreadMessagesCount(count);
        });
}

void HelpShiftManager::SetUnreadNotificationCount(int messages) {
    currentUnreadMesssages = messages;
    OnReceiveNotificationCount(messages);
}

void HelpShiftManager::didReceiveUnreadMessagesCount(const std::string& count) {
    Engine::Log::Info("didReceiveUnreadMessagesCount(string " + count + ")");
    // A text that is no number leaves the count as it was and raises nothing.
    if (const auto number = Engine::ParseInt(count)) SetUnreadNotificationCount(int(*number));
}

bool HelpShiftManager::NeedInitializeOnAwake() {
    return Engine::Settings::GetInt(HELPSHIFT_KEY) > 0;
}
