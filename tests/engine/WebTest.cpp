#include "engine/Web.h"

#include <atomic>
#include <chrono>
#include <map>
#include <thread>

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/Crypto.h"
#include "engine/Files.h"
#include "engine/Format.h"
#include "engine/Log.h"
#include "engine/TemporaryFolder.h"

using namespace Engine;

namespace {

// Answers on a free port of this machine until it is destroyed, one request after the other. With a certificate of its
// own making it speaks TLS. The address "/never" gets no answer.
class Server {
public:
    explicit Server(bool safe = false) {
        if (safe) MakeCertificate();
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 8);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        base = (safe ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) Answer(client);
        });
    }
    ~Server() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
        SSL_CTX_free(context);
    }

    std::map<std::string, std::string> pages;
    std::string base;
    std::string publicKey;  // as hexadecimal text
    std::atomic<int> asked = 0;

private:
    void MakeCertificate() {
        EVP_PKEY* key = EVP_RSA_gen(2048);
        X509* certificate = X509_new();
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), 0);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_NAME* name = X509_get_subject_name(certificate);
        const auto* text = reinterpret_cast<const unsigned char*>("test server");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, text, -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        X509_set_pubkey(certificate, key);
        X509_sign(certificate, key, EVP_sha256());
        const ASN1_BIT_STRING* bits = X509_get0_pubkey_bitstr(certificate);
        publicKey = Crypto::ToHex({reinterpret_cast<const char*>(bits->data), static_cast<std::size_t>(bits->length)});
        context = SSL_CTX_new(TLS_server_method());
        SSL_CTX_use_certificate(context, certificate);
        SSL_CTX_use_PrivateKey(context, key);
        X509_free(certificate);
        EVP_PKEY_free(key);
    }

    void Answer(int client) {
        SSL* tls = context ? SSL_new(context) : nullptr;
        if (tls) SSL_set_fd(tls, client);
        char request[4096] = {};
        if (!tls || SSL_accept(tls) == 1) {
            if (tls ? SSL_read(tls, request, sizeof request - 1) > 0 : read(client, request, sizeof request - 1) > 0) {
                ++asked;
                const std::string answer = AnswerTo(request);
                if (answer.empty())
                    read(client, request, 1);  // until the other side gives up
                else if (tls)
                    SSL_write(tls, answer.data(), static_cast<int>(answer.size()));
                else if (write(client, answer.data(), answer.size()) < 0)
                    perror("test server");
            }
        }
        SSL_free(tls);
    }

    std::string AnswerTo(const std::string& request) {
        const std::size_t start = request.find(' ') + 1;
        const std::string path = request.substr(start, request.find(' ', start) - start);
        if (path == "/never") return {};
        const auto page = pages.find(path);
        const std::string body = page == pages.end() ? "no such page" : page->second;
        return std::string(page == pages.end() ? "HTTP/1.1 404 Not Found" : "HTTP/1.1 200 OK") +
               "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
               (request.starts_with("HEAD") ? "" : body);
    }

    int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    SSL_CTX* context = nullptr;
    std::thread thread;
};

class WebTest : public testing::Test {
protected:
    WebTest() { setenv("no_proxy", "127.0.0.1", 1); }

    // Gives the request after its completion, which must come once.
    std::shared_ptr<WebRequest> Run(std::shared_ptr<WebRequest> request) {
        int completions = 0;
        request->Send([&](WebRequest&) { ++completions; });
        EXPECT_EQ(completions, 0) << "never inside Send";
        Await([&] { return completions > 0; });
        for (int i = 0; i < 3; ++i) Web::Pump();
        EXPECT_EQ(completions, 1);
        return request;
    }

    static void Await(const std::function<bool()>& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!condition() && std::chrono::steady_clock::now() < end) {
            Web::Pump();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
};

}  // namespace

TEST_F(WebTest, EveryOutcomeIsToldOnce) {
    Server server;
    server.pages["/big"] = std::string(3'000'000, 'x');

    const auto body = Run(WebRequest::Get(server.base + "/big"));
    EXPECT_EQ(body->GetState(), WebRequest::State::Done);
    EXPECT_EQ(body->Body(), server.pages["/big"]);
    EXPECT_EQ(body->BytesReceived(), 3'000'000);

    const auto header = Run(WebRequest::Head(server.base + "/big"));
    EXPECT_EQ(header->Header("content-length"), "3000000");
    EXPECT_EQ(header->BytesReceived(), 0);

    const auto missing = Run(WebRequest::Get(server.base + "/missing"));
    EXPECT_EQ(missing->GetState(), WebRequest::State::HttpError);
    EXPECT_EQ(missing->Status(), 404);

    auto slow = WebRequest::Get(server.base + "/never");
    slow->SetTimeout(1);
    EXPECT_EQ(Run(slow)->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(Run(WebRequest::Get("http://127.0.0.1:1/"))->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(Run(WebRequest::Get("ftp://127.0.0.1/"))->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(Run(WebRequest::Get(""))->GetState(), WebRequest::State::NetworkError);
}

TEST_F(WebTest, AnAbortedRequestEndsLaterAndAsAnError) {
    Server server;
    int completions = 0;
    const auto request = WebRequest::Get(server.base + "/never");
    request->Send([&](WebRequest& ended) {
        ++completions;
        ended.Abort();
    });
    Await([&] { return server.asked > 0; });
    request->Abort();
    request->Abort();
    EXPECT_EQ(completions, 0);
    for (int i = 0; i < 3; ++i) Web::Pump();
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(request->GetState(), WebRequest::State::NetworkError);
}

TEST_F(WebTest, ACompletionMayThrowOrBeginTheNextRequest) {
    Server server;
    server.pages["/"] = "page";
    Log::Capture log;
    std::string second;
    WebRequest::Get(server.base + "/")->Send([&](WebRequest&) {
        WebRequest::Get(server.base + "/")->Send([&](WebRequest& next) { second = next.Body(); });
        throw std::runtime_error("a mistake of the game");
    });
    Await([&] { return !second.empty(); });
    EXPECT_EQ(second, "page");
    EXPECT_TRUE(log.Contains("a mistake of the game"));
}

TEST_F(WebTest, ThePinnedKeyAloneDecides) {
    Server server(true);
    server.pages["/"] = "secret";
    auto pinned = WebRequest::Get(server.base + "/");
    pinned->SetPinnedKey(ToUpper(server.publicKey));
    EXPECT_EQ(Run(pinned)->Body(), "secret") << pinned->Error();
    EXPECT_EQ(server.asked, 1);

    auto wrong = WebRequest::Get(server.base + "/");
    wrong->SetPinnedKey(server.publicKey.substr(2) + "00");
    EXPECT_EQ(Run(wrong)->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(Run(WebRequest::Get(server.base + "/"))->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(server.asked, 1) << "a refused server must not even hear the request";
}

TEST_F(WebTest, OnlyShippedFilesAreServed) {
    const TemporaryFolder folder;
    const std::string before = Files::ShippedFolder();
    Files::SetShippedFolder(folder / "shipped");
    Files::Write(folder / "shipped/bundles/a b", "bundle");
    Files::Write(folder / "private", "save game");
    EXPECT_EQ(Run(WebRequest::Get(folder / "shipped/bundles/a b"))->Body(), "bundle");
    EXPECT_EQ(Run(WebRequest::Get("file://" + (folder / "shipped/bundles/a b")))->Body(), "bundle");
    for (const char* name : {"shipped/bundles/missing", "private", "shipped/../private", "shipped"}) {
        const auto refused = Run(WebRequest::Get("file://" + (folder / name)));
        EXPECT_EQ(refused->GetState(), WebRequest::State::NetworkError) << name;
        EXPECT_EQ(refused->Body(), "");
    }
    Files::SetShippedFolder(before);
}

TEST_F(WebTest, OpensNothingButPages) {
    Log::Capture log;
    for (const char* url : {"", "file:///etc/passwd", "javascript:alert(1)", "--help", "https://a.example/ x"}) {
        EXPECT_FALSE(Web::OpenPage(url)) << url;
    }
    EXPECT_EQ(log.Errors(), 5);
}
