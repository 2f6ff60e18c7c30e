#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// One request to a web server, or for a file that came with the game (by its path or a "file://" address). It ends in
// exactly one completion, which comes from Web::Pump and never from inside Send; until then the request keeps itself.
class WebRequest : public std::enable_shared_from_this<WebRequest> {
public:
    enum class State { Waiting, Running, Done, NetworkError, HttpError };
    using Completion = std::function<void(WebRequest&)>;

    static std::shared_ptr<WebRequest> Get(std::string url);
    static std::shared_ptr<WebRequest> Head(std::string url);  // only the header
    ~WebRequest();

    void SetTimeout(int seconds);  // for the whole request; 0 is none
    // The only public key that is accepted from the server, as hexadecimal text: the bytes of the key itself, which a
    // certificate holds in its field "subjectPublicKey". The key alone then decides, within the handshake. Without one
    // the server must have a trusted certificate for its name.
    void SetPinnedKey(std::string key);

    void Send(Completion completion = {});
    void Abort();  // ends a running request as a network error

    State GetState() const;
    bool HasFailed() const { return GetState() == State::NetworkError || GetState() == State::HttpError; }
    const std::string& Url() const;
    const std::string& Error() const;  // in words; empty without one
    int Status() const;                // such as 200 or 404; 0 without an answer
    std::int64_t BytesReceived() const;
    const std::string& Body() const;
    std::optional<std::string> Header(const std::string& name) const;

private:
    friend class WebLoop;
    struct Transfer;
    explicit WebRequest(std::unique_ptr<Transfer> transfer);

    std::unique_ptr<Transfer> transfer;
};

namespace Web {

void Pump();  // moves all requests on and delivers what is complete; once a frame

// How the device reaches other networks, if at all.
enum class Reach { None, Carrier, LocalNetwork };
Reach Reachability();
void SetReachability(std::optional<Reach> reach);  // for tests; nothing asks the device again

// Shows a page in the player's browser. Anything but a web address is refused.
bool OpenPage(const std::string& url);

}  // namespace Web
}  // namespace Engine
