/*
 * Runs requests on one curl multi handle that moves only while `poll` is called. `get` and
 * `download` each prepare a Transfer, `start` adds the settings they share, and curl hands the
 * data to `take` while `poll` performs. A finished or cancelled transfer has an empty `then`, and
 * the next `poll` removes it. `transfers_` owns the transfers while curl holds bare pointers to
 * them, so a handle must leave the multi handle before its transfer is destroyed.
 */
#include "engine/io/http.hpp"

#include "engine/base/guard.hpp"
#include "engine/io/url.hpp"

#include <curl/curl.h>

#include <fstream>

// Replies are held in memory; whatever is larger than this is downloaded into a file.
static constexpr std::size_t LARGEST_REPLY = 16 * 1024 * 1024;

struct HttpClient::Transfer
{
    CURL* easy = curl_easy_init();
    HttpReply reply{};
    Network::Reply then{}; // empty once the owner has lost interest

    // Downloads only.
    std::filesystem::path file{};
    std::ofstream part{};
    Network::Progress progress{};
    std::int64_t received = 0;
    std::int64_t reported = 0;

    // After a successful download the part file has been renamed, so the removal finds nothing;
    // after a failed or cancelled one it clears the remains away.
    ~Transfer()
    {
        curl_easy_cleanup(easy);
        std::error_code ignored;
        if (!file.empty())
            std::filesystem::remove(partName(), ignored);
    }

    [[nodiscard]] std::filesystem::path partName() const
    {
        std::filesystem::path name = file;
        return name += ".part";
    }

    // False makes curl end the transfer with an error, and `finish` then reads no status. A body
    // of exactly 16 MiB still passes, one byte more doesn't.
    [[nodiscard]] bool take(const char* data, std::size_t size)
    {
        received += std::int64_t(size);
        if (file.empty()) {
            reply.body.append(data, size);
            return reply.body.size() <= LARGEST_REPLY;
        }
        part.write(data, std::streamsize(size));
        return part.good();
    }

    void reportProgress()
    {
        if (!progress || received == reported)
            return;
        reported = received;
        curl_off_t total = 0;
        curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
        // curl gives -1 for an unknown length, which is passed on as 0.
        progress(received, std::max<std::int64_t>(total, 0));
    }

    void finish(CURLcode result)
    {
        if (result == CURLE_OK) {
            long status = 0;
            curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
            reply.status = int(status);
        }
        if (!file.empty() && reply.ok()) {
            // Closing writes out what is still buffered, so `part` can tell only afterwards
            // whether everything was written.
            part.close();
            std::error_code error;
            std::filesystem::rename(partName(), file, error);
            if (!part || error)
                reply.status = 0;
        }
        // `then` is emptied before the call, which marks the transfer for removal whatever the
        // call-back does.
        if (const Network::Reply tell = std::exchange(then, nullptr))
            guarded("what waited for a reply", [&] { tell(reply); });
    }
};

HttpClient::HttpClient()
{
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK)
        logError("no HTTP: ", curl_easy_strerror(ready));
    multi_ = curl_multi_init();
}

HttpClient::~HttpClient()
{
    for (const auto& transfer : transfers_)
        curl_multi_remove_handle(multi_, transfer->easy);
    // This frees the easy handles, which curl wants done before the multi handle is cleaned up.
    // Whoever still waits for a reply isn't told.
    transfers_.clear();
    curl_multi_cleanup(multi_);
}

Scoped HttpClient::get(const std::string& url, Network::Reply then)
{
    const auto transfer = std::make_shared<Transfer>();
    transfer->then = std::move(then);
    curl_easy_setopt(transfer->easy, CURLOPT_TIMEOUT_MS, long(HTTP_TIMEOUT.count()));
    return start(transfer, url);
}

Scoped HttpClient::download(const std::string& url, const std::filesystem::path& file,
                            Network::Progress progress, Network::Reply then)
{
    const auto transfer = std::make_shared<Transfer>();
    transfer->then = std::move(then);
    transfer->progress = std::move(progress);
    transfer->file = file;
    transfer->part.open(transfer->partName(), std::ios::binary);
    // A large file may take long, as long as something keeps coming.
    curl_easy_setopt(transfer->easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
    // Less than one byte a second for this long ends the download; its whole duration has no
    // limit.
    curl_easy_setopt(transfer->easy, CURLOPT_LOW_SPEED_TIME, long(HTTP_TIMEOUT / 1s));
    return start(transfer, url);
}

Scoped HttpClient::start(const std::shared_ptr<Transfer>& transfer, const std::string& url)
{
    logInfo("http url = ", withoutValues(url));
    CURL* const easy = transfer->easy;
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    if (const auto parsed = parseUrl(url); parsed && isThisMachine(parsed->host))
        curl_easy_setopt(easy, CURLOPT_PROXY, ""); // it couldn't come back here, and would read what is asked
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    // What was asked over an encrypted way isn't asked again in the clear.
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, url.starts_with("https:") ? "https" : "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
    // An empty text offers every encoding that this curl can unpack, and has it unpacked before
    // `take`.
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, long(HTTP_TIMEOUT.count()));
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L); // who gives up doesn't wait until the name is found
    curl_easy_setopt(easy, CURLOPT_PRIVATE, transfer.get());
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, transfer.get());
    // curl passes an item size of 1, so the second number is the count of bytes. The plus sign
    // below turns the lambda into a plain function pointer, which a variadic call needs.
    const auto receive = [](const char* data, std::size_t, std::size_t size, void* to) -> std::size_t {
        return static_cast<Transfer*>(to)->take(data, size) ? size : 0;
    };
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, +receive);
    curl_multi_add_handle(multi_, easy);
    transfers_.push_back(transfer);
    // Cancelling only empties the call-back, as it may happen in the middle of a `poll`; the next
    // one removes the handle. The weak pointer lets this outlive the client.
    return Scoped([weak = std::weak_ptr(transfer)] {
        if (const auto running = weak.lock())
            running->then = nullptr;
    });
}

void HttpClient::poll()
{
    std::erase_if(transfers_, [this](const std::shared_ptr<Transfer>& transfer) {
        if (!transfer->then)
            curl_multi_remove_handle(multi_, transfer->easy);
        return !transfer->then;
    });
    if (transfers_.empty())
        return;
    int running = 0;
    curl_multi_perform(multi_, &running);

    // The call-backs may start and cancel requests.
    for (const auto& transfer : std::vector(transfers_))
        if (transfer->then)
            transfer->reportProgress();
    int left = 0;
    // `finish` leaves its transfer in the list and its handle in place, so the messages still to
    // be read stay valid.
    while (const CURLMsg* const message = curl_multi_info_read(multi_, &left)) {
        if (message->msg != CURLMSG_DONE)
            continue;
        const CURLcode result = message->data.result;
        char* finished = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &finished);
        reinterpret_cast<Transfer*>(finished)->finish(result);
    }
}
