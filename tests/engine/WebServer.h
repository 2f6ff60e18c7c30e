#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include <arpa/inet.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/system/Crypto.h"

// Answers on a free port of this machine until it is destroyed, one request after the other. With a certificate of its
// own making it speaks TLS. Addresses that end with "/never" get no answer.
class WebServer {
public:
    explicit WebServer(bool safe = false) {
        if (safe) MakeCertificate();
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        bind(listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener, 8);
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        base = (safe ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(ntohs(address.sin_port));
        thread = std::thread([this] {
            for (int client; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
                asking = client;
                Answer(client);
                asking = -1;
            }
        });
    }
    ~WebServer() {
        shutdown(listener, SHUT_RDWR);
        shutdown(asking, SHUT_RDWR);  // whoever hasn't said yet what they want
        thread.join();
        for (const auto& [client, rest] : unfinished) close(client);
        close(listener);
        SSL_CTX_free(context);
    }

    // Sends so much more of each slow page that has been asked for, and gives how many are still unfinished.
    int Drip(std::size_t bytes) {
        const std::lock_guard lock(mutex);
        std::erase_if(unfinished, [bytes](auto& answer) {
            auto& [client, rest] = answer;
            const bool isHeard = send(client, rest.data(), std::min(bytes, rest.size()), MSG_NOSIGNAL) >= 0;
            if (isHeard && !rest.erase(0, bytes).empty()) return false;
            close(client);
            return true;
        });
        return int(unfinished.size());
    }

    std::map<std::string, std::string> pages;
    std::map<std::string, int> failures;  // how often a page is an error before it comes
    std::set<std::string> cut;            // pages of which only the first half comes
    std::set<std::string> slow;           // pages that come only by Drip; not with TLS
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
        publicKey =
            Engine::Crypto::ToHex({reinterpret_cast<const char*>(bits->data), static_cast<std::size_t>(bits->length)});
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
                std::unique_lock lock(mutex);  // nothing drips before its head
                const std::string answer = AnswerTo(request, client);
                if (answer.empty()) {
                    lock.unlock();
                    read(client, request, 1);  // until the other side gives up
                } else if (tls) {
                    SSL_write(tls, answer.data(), static_cast<int>(answer.size()));
                } else if (write(client, answer.data(), answer.size()) < 0) {
                    perror("test server");
                }
            }
        }
        SSL_free(tls);
    }

    std::string AnswerTo(const std::string& request, int client) {
        const std::size_t start = request.find(' ') + 1;
        const std::string path = request.substr(start, request.find(' ', start) - start);
        if (path.ends_with("/never")) return {};
        if (failures[path]-- > 0) return "HTTP/1.1 500 Broken\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
        const auto page = pages.find(path);
        const std::string body = page == pages.end() ? "no such page" : page->second;
        const std::string head = std::string(page == pages.end() ? "HTTP/1.1 404 Not Found" : "HTTP/1.1 200 OK") +
                                 "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n";
        if (request.starts_with("HEAD")) return head;
        if (!slow.contains(path)) return head + body.substr(0, body.size() / (cut.contains(path) ? 2 : 1));
        unfinished.emplace_back(dup(client), body);
        return head;
    }

    std::mutex mutex;
    std::vector<std::pair<int, std::string>> unfinished;  // connections, with what is still to be sent
    std::atomic<int> asking = -1;
    int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    SSL_CTX* context = nullptr;
    std::thread thread;
};
