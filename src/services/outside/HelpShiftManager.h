#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/objects/Event.h"
#include "engine/register/Types.h"
#include "services/Singleton.h"

// The client of the help desk. This one writes down what it would have sent, and never has an answer.
class HelpDeskClient {
public:
    virtual ~HelpDeskClient() = default;

    static HelpDeskClient& Current();
    static void Use(std::unique_ptr<HelpDeskClient> client);
    // Stands in for the desk's own screen, so that a player who asks sees something.
    static inline std::function<void()> showClosedDesk;

    virtual bool Install(const std::string& apiKey, const std::string& domain, const std::string& appId);
    virtual void Login(const std::string& id, const std::string& email);
    virtual void UpdateMetaData(const Engine::Json& data);
    virtual void ShowConversation();
    virtual void ShowFaqs();
    // The number comes as a text.
    virtual void RequestUnreadMessagesCount(bool isAsync, std::function<void(const std::string&)> onAnswer);
};

// Where players ask for help. The client is installed when they first do, and from then on at every start.
class HelpShiftManager : public ::Singleton<HelpShiftManager> {
public:
    static constexpr const char* HELPSHIFT_KEY = "Helpshift.init";
    // Under which names the help desk's settings stand among the ServiceKeys.
    static constexpr const char* DOMAIN = "HelpDeskDomain";
    static constexpr const char* androidApiKey = "HelpDeskAndroidApiKey";
    static constexpr const char* androidAppId = "HelpDeskAndroidAppId";
    static constexpr const char* iosApiKey = "HelpDeskIosApiKey";
    static constexpr const char* iosAppId = "HelpDeskIosAppId";

    Engine::Event<int> OnReceiveNotificationCount;
    int CurrentUnreadMesssages() const { return currentUnreadMesssages; }

    void Initialize();
    void ShowConversation();
    void ShowFaqs();
    // The answer comes through the event.
    void RequestUnreadMessagesCount(bool isAsync);
    void SetUnreadNotificationCount(int messages);
    void didReceiveUnreadMessagesCount(const std::string& count);
    static bool NeedInitializeOnAwake();

    // Tells the help desk how the player stands.
    virtual void UpdateMetaData() = 0;

    void OnStart() override;

private:
    bool Ready();

    bool installed = false;
    int currentUnreadMesssages = 0;

    BOOST_DESCRIBE_CLASS(HelpShiftManager, (::Singleton<HelpShiftManager>), (), (), ())
};
