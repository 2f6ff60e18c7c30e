/*
 * Runs web requests without blocking, on one libcurl multi handle that is driven from Web::Pump.
 * Send passes a request to the loop, which holds it in one list after another: running or files
 * while it is under way, then complete until its completion has been called. Every ending goes
 * through Finish, which only records the outcome and queues the request. The rest tells whether
 * the device has a network and opens pages in the browser. Nothing here locks, so sending,
 * aborting and pumping belong on one thread.
 */
#include "engine/system/Web.h"

#include <algorithm>
#include <cassert>
#include <csignal>
#include <exception>
#include <utility>
#include <vector>

#include <curl/curl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/system/Crypto.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"

namespace Engine {

struct WebRequest::Transfer {
    std::string url;
    bool onlyHeader = false;
    int timeout = 0;
    std::int64_t largestAnswer = UsualLargestAnswer;
    std::unique_ptr<CertificateHandler> certificateHandler;
    Completion completion;

    State state = State::Waiting;
    std::string error;
    int status = 0;
    std::string body;
    // Declared last and so destroyed first, while the handler and the body that libcurl points to
    // still exist. It is kept after the end, since Header reads from it; a request for a file has
    // none.
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle{nullptr, &curl_easy_cleanup};
};

namespace {

constexpr std::string_view FileScheme = "file://";

// Called by OpenSSL in place of its own check of the chain: 1 lets the handshake go on, 0 ends it.
int AskHandler(X509_STORE_CTX* check, void* handler) {
    unsigned char* data = nullptr;
    // Given a null pointer, i2d_X509 allocates the buffer, which is why it is freed below. A
    // certificate that can't be encoded is refused without asking the handler.
    const int size = i2d_X509(X509_STORE_CTX_get0_cert(check), &data);
    const bool fits = size > 0 && static_cast<const CertificateHandler*>(handler)->ValidateCertificate(
                                      {reinterpret_cast<const char*>(data), static_cast<std::size_t>(size)});
    OPENSSL_free(data);
    X509_STORE_CTX_set_error(check, fits ? X509_V_OK : X509_V_ERR_APPLICATION_VERIFICATION);
    return fits;
}

CURLcode UseHandler(CURL*, void* context, void* handler) {
    SSL_CTX_set_cert_verify_callback(static_cast<SSL_CTX*>(context), &AskHandler, handler);
    return CURLE_OK;
}

bool IsWebAddress(std::string_view url) {
    const std::string start = ToLower(url.substr(0, 8));
    return start.starts_with("http://") || start.starts_with("https://");
}

}  // namespace

std::string CertificateHandler::PublicKeyOf(std::string_view certificateData) {
    // d2i_X509 moves the pointer it is given, and the key found below belongs to the certificate,
    // which must live until the text is made.
    const auto* data = reinterpret_cast<const unsigned char*>(certificateData.data());
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(
        d2i_X509(nullptr, &data, static_cast<long>(certificateData.size())), &X509_free);
    const ASN1_BIT_STRING* key = certificate ? X509_get0_pubkey_bitstr(certificate.get()) : nullptr;
    return key ? Crypto::ToHex({reinterpret_cast<const char*>(key->data), static_cast<std::size_t>(key->length)}) : "";
}

// The requests on their way, and those that wait for their completion to be told.
class WebLoop {
public:
    // The loop is never destroyed, so other static objects can still reach it while the program
    // ends.
    static WebLoop& Instance() {
        static auto* const loop = new WebLoop;
        return *loop;
    }

    // A server that hangs up while it is written to would otherwise end the whole program.
    WebLoop() { std::signal(SIGPIPE, SIG_IGN); }

    void Start(const std::shared_ptr<WebRequest>& request) {
        WebRequest::Transfer& transfer = *request->transfer;
        // Set before the branches, because Finish puts the final state over it.
        transfer.state = WebRequest::State::Running;
        if (!IsWebAddress(transfer.url)) {
            files.push_back(request);
            return;
        }
        const bool isSafe = ToLower(transfer.url.substr(0, 8)) == "https://";
        if (!isSafe && transfer.certificateHandler) {
            return Finish(request, WebRequest::State::NetworkError,
                          "A certificate can only be checked at an https address");
        }
        transfer.handle.reset(curl_easy_init());
        CURL* handle = transfer.handle.get();
        curl_easy_setopt(handle, CURLOPT_URL, transfer.url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        // A request that began with https can't be redirected to plain http; one that began with
        // http may go to either.
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, isSafe ? "https" : "http,https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
        // Keeps libcurl from using signals for its timeouts. It then leaves SIGPIPE alone too, so
        // the constructor's setting is needed.
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_NOBODY, transfer.onlyHeader ? 1L : 0L);
        curl_easy_setopt(handle, CURLOPT_TIMEOUT, static_cast<long>(transfer.timeout));
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Receive);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
        if (transfer.certificateHandler) {
            // This has to succeed before the check of the name is turned off below; otherwise the
            // request ends here, unsent.
            if (curl_easy_setopt(handle, CURLOPT_SSL_CTX_FUNCTION, &UseHandler) != CURLE_OK) {
                return Finish(request, WebRequest::State::NetworkError, "This libcurl can't hand over certificates");
            }
            curl_easy_setopt(handle, CURLOPT_SSL_CTX_DATA, transfer.certificateHandler.get());
            // libcurl compares the name apart from OpenSSL's check, and would still refuse a
            // server that the handler accepts under another name.
            curl_easy_setopt(handle, CURLOPT_SSL_VERIFYHOST, 0L);
            // A connection or session that another request began was not judged by this handler.
            curl_easy_setopt(handle, CURLOPT_FRESH_CONNECT, 1L);
            // The other way round as well: no later request may take over a connection that only
            // this handler accepted.
            curl_easy_setopt(handle, CURLOPT_FORBID_REUSE, 1L);
            curl_easy_setopt(handle, CURLOPT_SSL_SESSIONID_CACHE, 0L);
        }
        curl_multi_add_handle(multi, handle);
        running.push_back(request);
    }

    // Comes only for a request in the state Running, which is in running or in files but not yet
    // in complete. So it is queued once, and its completion follows at the next Pump.
    void Abort(const std::shared_ptr<WebRequest>& request) {
        if (std::erase(running, request) > 0) curl_multi_remove_handle(multi, request->transfer->handle.get());
        std::erase(files, request);
        Finish(request, WebRequest::State::NetworkError, "Request aborted");
    }

    void Pump() {
        for (const auto& request : std::exchange(files, {})) ReadFile(request);
        int count = 0;
        // Does what can be done without waiting and returns; slow transfers go on in the next
        // Pump.
        if (!running.empty()) curl_multi_perform(multi, &count);
        while (const CURLMsg* message = curl_multi_info_read(multi, &count)) {
            // Both values are taken from the message before the call, since it is no longer valid
            // once Complete has removed the handle.
            if (message->msg == CURLMSG_DONE) Complete(message->easy_handle, message->data.result);
        }
        // The list is swapped out first, because a completion may send or abort requests and so
        // add to complete. Those are told in the next Pump.
        for (const auto& request : std::exchange(complete, {})) Tell(*request);
    }

private:
    // Taking less than was given ends the request.
    static std::size_t Receive(const char* bytes, std::size_t, std::size_t count, void* request) {
        auto& transfer = *static_cast<WebRequest::Transfer*>(request);
        // With the usual limit of 8388608 bytes, a body of 8388600 takes 8 more but not 9.
        // Returning 0 makes libcurl end with CURLE_WRITE_ERROR, and the body keeps what came
        // before.
        if (std::int64_t(transfer.body.size() + count) > transfer.largestAnswer) return 0;
        transfer.body.append(bytes, count);
        return count;
    }

    void Complete(CURL* handle, CURLcode result) {
        const auto found =
            std::ranges::find(running, handle, [](const auto& one) { return one->transfer->handle.get(); });
        assert(found != running.end());
        // A copy, since erasing destroys the list's own pointer, which may be the last one.
        const std::shared_ptr<WebRequest> request = *found;
        running.erase(found);
        curl_multi_remove_handle(multi, handle);

        // After redirects this is the status of the last answer. A 404 ends as HttpError but keeps
        // its body, so the server's own words can still be read.
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        request->transfer->status = static_cast<int>(status);
        if (result == CURLE_WRITE_ERROR)
            Finish(request, WebRequest::State::NetworkError, "The answer is too large");
        else if (result != CURLE_OK)
            Finish(request, WebRequest::State::NetworkError, curl_easy_strerror(result));
        else if (status >= 400)
            Finish(request, WebRequest::State::HttpError, Format("HTTP error {0}", status));
        else
            Finish(request, WebRequest::State::Done, {});
    }

    void ReadFile(const std::shared_ptr<WebRequest>& request) {
        std::string path = request->transfer->url;
        if (path.starts_with(FileScheme)) path.erase(0, FileScheme.size());
        if (!path.starts_with('/') || !Files::IsShipped(path)) {
            return Finish(request, WebRequest::State::NetworkError, "Neither a web address nor a file of the game");
        }
        std::optional<std::string> content = Files::ReadBytes(path);
        if (!content) return Finish(request, WebRequest::State::NetworkError, "The file is missing");
        // The same status as a successful web answer, so callers needn't tell files apart.
        request->transfer->status = 200;
        if (!request->transfer->onlyHeader) request->transfer->body = std::move(*content);
        Finish(request, WebRequest::State::Done, {});
    }

    void Finish(const std::shared_ptr<WebRequest>& request, WebRequest::State state, std::string error) {
        request->transfer->state = state;
        request->transfer->error = std::move(error);
        complete.push_back(request);
    }

    // The completion is moved out before it is called, so whatever it captured is released
    // afterwards, even a pointer to the request itself. An exception is logged here, so that the
    // others in the batch are still told.
    static void Tell(WebRequest& request) {
        const WebRequest::Completion completion = std::exchange(request.transfer->completion, {});
        if (!completion) return;
        try {
            completion(request);
        } catch (const std::exception& exception) {
            Log::Exception(exception);
        }
    }

    // The comma sees to it that libcurl's global setup comes before the first handle.
    CURLM* multi = (curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init());
    std::vector<std::shared_ptr<WebRequest>> running, files, complete;
};

WebRequest::WebRequest(std::unique_ptr<Transfer> transfer) : transfer(std::move(transfer)) {}
// Defined here because destroying the Transfer needs its full type, which the header only
// declares.
WebRequest::~WebRequest() = default;

std::shared_ptr<WebRequest> WebRequest::Get(std::string url) {
    auto transfer = std::make_unique<Transfer>();
    transfer->url = std::move(url);
    // The constructor is private, so std::make_shared couldn't call it.
    return std::shared_ptr<WebRequest>(new WebRequest(std::move(transfer)));
}

std::shared_ptr<WebRequest> WebRequest::Head(std::string url) {
    std::shared_ptr<WebRequest> request = Get(std::move(url));
    request->transfer->onlyHeader = true;
    return request;
}

void WebRequest::SetTimeout(int seconds) {
    transfer->timeout = std::max(seconds, 0);
}

void WebRequest::SetLargestAnswer(std::int64_t bytes) {
    transfer->largestAnswer = bytes;
}

// To be called before Send: libcurl gets a plain pointer to the handler, which must stay in place
// while the request runs.
void WebRequest::SetCertificateHandler(std::unique_ptr<CertificateHandler> handler) {
    transfer->certificateHandler = std::move(handler);
}

// A request can be sent once only. To ask again, make a new one.
void WebRequest::Send(Completion completion) {
    assert(transfer->state == State::Waiting);
    transfer->completion = std::move(completion);
    WebLoop::Instance().Start(shared_from_this());
}

void WebRequest::Abort() {
    if (transfer->state == State::Running) WebLoop::Instance().Abort(shared_from_this());
}

WebRequest::State WebRequest::GetState() const {
    return transfer->state;
}
const std::string& WebRequest::Url() const {
    return transfer->url;
}
const std::string& WebRequest::Error() const {
    return transfer->error;
}
int WebRequest::Status() const {
    return transfer->status;
}
std::int64_t WebRequest::BytesReceived() const {
    return static_cast<std::int64_t>(transfer->body.size());
}
const std::string& WebRequest::Body() const {
    return transfer->body;
}

std::optional<std::string> WebRequest::Header(const std::string& name) const {
    curl_header* header = nullptr;
    if (!transfer->handle) return std::nullopt;
    // Index 0 is the first header of that name, and -1 means the last answer after redirects. The
    // value is copied on return, since the header belongs to the handle.
    if (curl_easy_header(transfer->handle.get(), name.c_str(), 0, CURLH_HEADER, -1, &header) != CURLHE_OK) {
        return std::nullopt;
    }
    return header->value;
}

namespace Web {
namespace {

std::optional<Reach> setReach;

// Any interface but loopback that is up and has an IP address counts as LocalNetwork. Carrier is
// never found here and comes only from SetReachability. No connection is tried, so this doesn't
// prove that a server can be reached.
Reach AskDevice() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return Reach::None;
    Reach reach = Reach::None;
    for (const ifaddrs* one = interfaces; one; one = one->ifa_next) {
        const bool hasAddress =
            one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        const bool isUp = (one->ifa_flags & IFF_UP) && (one->ifa_flags & IFF_RUNNING);
        if (hasAddress && isUp && !(one->ifa_flags & IFF_LOOPBACK)) reach = Reach::LocalNetwork;
    }
    freeifaddrs(interfaces);
    return reach;
}

}  // namespace

void Pump() {
    WebLoop::Instance().Pump();
}

Reach Reachability() {
    return setReach ? *setReach : AskDevice();
}

void SetReachability(std::optional<Reach> reach) {
    setReach = reach;
}

bool OpenPage(const std::string& url) {
    // Refuses spaces and control characters. Being unsigned, bytes from 0x80 up count as large and
    // pass.
    const bool isPlain = std::ranges::all_of(url, [](unsigned char letter) { return letter > ' ' && letter != 0x7F; });
    if (!IsWebAddress(url) || !isPlain) {
        Log::Error("Not opened, for it is no web address: \"" + url + "\"");
        return false;
    }
    // The browser becomes nobody's child, so that it neither ends with the game nor has to be waited for.
    const pid_t child = fork();
    // The child only forks again and ends, so the wait below is short.
    if (child == 0) {
        if (fork() == 0) {
            setsid();
            // The address is an argument of its own and no shell reads it, so characters such as &
            // have no special meaning.
            execlp("xdg-open", "xdg-open", url.c_str(), nullptr);
        }
        // Reached by the first child, and by the second if xdg-open can't be started. _exit skips
        // the exit handlers and buffers copied from the game.
        _exit(0);
    }
    // True means that the first child was started and collected, not that a browser has opened.
    return child > 0 && waitpid(child, nullptr, 0) == child;
}

}  // namespace Web
}  // namespace Engine
