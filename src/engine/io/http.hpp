// HTTP requests over libcurl: several at once, none of them ever holding up a frame.
#pragma once

#include "engine/io/network.hpp"

class HttpClient
{
public:
    HttpClient();
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;
    HttpClient& operator=(const HttpClient&) = delete;

    // As Network says.
    [[nodiscard]] Scoped get(const std::string& url, Network::Reply then);
    [[nodiscard]] Scoped download(const std::string& url, const std::filesystem::path& file,
                                  Network::Progress progress, Network::Reply then);
    void poll();

private:
    struct Transfer;
    [[nodiscard]] Scoped start(const std::shared_ptr<Transfer>& transfer, const std::string& url);

    void* multi_; // CURLM
    std::vector<std::shared_ptr<Transfer>> transfers_;
};
