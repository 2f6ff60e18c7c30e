/*
 * Sends real requests to a server thread on this machine and checks how each one ends. Send only
 * starts a request; its completion is called from Web::Pump on the test's own thread, so a test
 * has to keep pumping while it waits. Run does this for one request, and Await for any other
 * condition. Local files and the opening of pages are checked without the server.
 */
#include "engine/system/Web.h"

#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "engine/TemporaryFolder.h"
#include "engine/WebServer.h"
#include "engine/system/Crypto.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"

using namespace Engine;

namespace {

class WebTest : public testing::Test {
protected:
    // Keeps a proxy set on the machine from catching the requests to the local server.
    WebTest() { setenv("no_proxy", "127.0.0.1", 1); }

    // Gives the request after its completion, which must come once.
    std::shared_ptr<WebRequest> Run(std::shared_ptr<WebRequest> request) {
        int completions = 0;
        request->Send([&](WebRequest&) { ++completions; });
        EXPECT_EQ(completions, 0) << "never inside Send";
        Await([&] { return completions > 0; });
        // A second completion would turn up in these further rounds.
        for (int i = 0; i < 3; ++i) Web::Pump();
        EXPECT_EQ(completions, 1);
        return request;
    }

    // Pumps until the condition holds. After ten seconds it returns without failing, so the caller
    // has to check the result itself.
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
    WebServer server;
    server.pages["/big"] = std::string(3'000'000, 'x');

    const auto body = Run(WebRequest::Get(server.base + "/big"));
    EXPECT_EQ(body->GetState(), WebRequest::State::Done);
    EXPECT_EQ(body->Body(), server.pages["/big"]);
    EXPECT_EQ(body->BytesReceived(), 3'000'000);

    const auto header = Run(WebRequest::Head(server.base + "/big"));
    // The server writes Content-Length, so the lookup may not depend on upper or lower case.
    EXPECT_EQ(header->Header("content-length"), "3000000");
    EXPECT_EQ(header->BytesReceived(), 0);

    const auto endless = WebRequest::Get(server.base + "/big");
    // A page of 3,000,000 bytes against a limit of 1,000,000 must end as an error, not as a
    // shortened page that counts as done.
    endless->SetLargestAnswer(1'000'000);
    EXPECT_EQ(Run(endless)->GetState(), WebRequest::State::NetworkError);
    EXPECT_LE(endless->BytesReceived(), 1'000'000);

    const auto missing = Run(WebRequest::Get(server.base + "/missing"));
    EXPECT_EQ(missing->GetState(), WebRequest::State::HttpError);
    EXPECT_EQ(missing->Status(), 404);

    auto slow = WebRequest::Get(server.base + "/never");
    slow->SetTimeout(1);
    EXPECT_EQ(Run(slow)->GetState(), WebRequest::State::NetworkError);
    // Failures that need no answer, such as a refused connection, an unsupported scheme or an
    // empty address, also have to wait for Pump.
    EXPECT_EQ(Run(WebRequest::Get("http://127.0.0.1:1/"))->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(Run(WebRequest::Get("ftp://127.0.0.1/"))->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(Run(WebRequest::Get(""))->GetState(), WebRequest::State::NetworkError);
}

TEST_F(WebTest, AnAbortedRequestEndsLaterAndAsAnError) {
    WebServer server;
    int completions = 0;
    const auto request = WebRequest::Get(server.base + "/never");
    // Aborting from within the completion must neither call it again nor change the outcome.
    request->Send([&](WebRequest& ended) {
        ++completions;
        ended.Abort();
    });
    // Waits until the server has read the request, so that the abort meets one that is under way.
    Await([&] { return server.asked > 0; });
    request->Abort();
    request->Abort();
    EXPECT_EQ(completions, 0);
    for (int i = 0; i < 3; ++i) Web::Pump();
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(request->GetState(), WebRequest::State::NetworkError);
}

TEST_F(WebTest, ACompletionMayThrowOrBeginTheNextRequest) {
    WebServer server;
    server.pages["/"] = "page";
    Log::Capture log;
    std::string second;
    // Nobody keeps a pointer to either request, so each must stay alive by itself until its
    // completion. The exception is logged, and pumping goes on to the second request.
    WebRequest::Get(server.base + "/")->Send([&](WebRequest&) {
        WebRequest::Get(server.base + "/")->Send([&](WebRequest& next) { second = next.Body(); });
        throw std::runtime_error("a mistake of the game");
    });
    Await([&] { return !second.empty(); });
    EXPECT_EQ(second, "page");
    EXPECT_TRUE(log.Contains("a mistake of the game"));
}

TEST_F(WebTest, TheCertificateHandlerAloneDecides) {
    struct Pin : CertificateHandler {
        // The server signs its certificate itself, so what counts here is only whether its public
        // key equals the expected one.
        explicit Pin(std::string key) : key(std::move(key)) {}
        bool ValidateCertificate(std::string_view data) const override { return PublicKeyOf(data) == key; }
        std::string key;
    };
    WebServer server(true);
    server.pages["/"] = "secret";
    auto pinned = WebRequest::Get(server.base + "/");
    pinned->SetCertificateHandler(std::make_unique<Pin>(server.publicKey));
    EXPECT_EQ(Run(pinned)->Body(), "secret") << pinned->Error();
    EXPECT_EQ(server.asked, 1);

    auto wrong = WebRequest::Get(server.base + "/");
    // Drops the first byte, two hexadecimal digits, and adds another at the end, which gives a
    // wrong key of the right length.
    wrong->SetCertificateHandler(std::make_unique<Pin>(server.publicKey.substr(2) + "00"));
    EXPECT_EQ(Run(wrong)->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(Run(WebRequest::Get(server.base + "/"))->GetState(), WebRequest::State::NetworkError);
    EXPECT_EQ(server.asked, 1) << "a refused server must not even hear the request";
}

TEST_F(WebTest, OnlyShippedFilesAreServed) {
    const TemporaryFolder folder;
    const std::string before = Files::ShippedFolder();
    // The shipped folder is a setting of the whole process, so the old one is put back at the end.
    Files::SetShippedFolder(folder / "shipped");
    Files::Write(folder / "shipped/bundles/a b", "bundle");
    Files::Write(folder / "private", "save game");
    EXPECT_EQ(Run(WebRequest::Get(folder / "shipped/bundles/a b"))->Body(), "bundle");
    EXPECT_EQ(Run(WebRequest::Get("file://" + (folder / "shipped/bundles/a b")))->Body(), "bundle");
    // A file that isn't there, one beside the shipped folder, the same one reached through "..",
    // and the folder itself. The private file exists, so its refusal can't come from a missing
    // file.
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
    // One error for each of the five refused addresses.
    EXPECT_EQ(log.Errors(), 5);
}
