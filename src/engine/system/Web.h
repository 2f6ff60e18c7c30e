#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// Judges a server in the place of the usual checks of its certificate's chain and name, within the handshake. That the
// server owns the certificate's key is proved by the handshake itself.
class CertificateHandler {
public:
    virtual ~CertificateHandler() = default;
    virtual bool ValidateCertificate(std::string_view certificateData) const = 0;  // in DER

protected:
    // The bytes of the key itself, from the field "subjectPublicKey", as hexadecimal text; empty for no certificate.
    static std::string PublicKeyOf(std::string_view certificateData);
};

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
    // A server that sends more than so many bytes isn't listened to any longer, and the request fails.
    static constexpr std::int64_t UsualLargestAnswer = 8 << 20;
    void SetLargestAnswer(std::int64_t bytes);
    // With one, only https will do. Without one the server must have a trusted certificate for its name.
    void SetCertificateHandler(std::unique_ptr<CertificateHandler> handler);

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
