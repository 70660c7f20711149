// A network on which nothing happens until the test says so: answers come late, wrongly or never. They arrive
// in the next poll().
#pragma once

#include "engine/base/text.hpp"
#include "engine/io/network.hpp"

#include <algorithm>
#include <gtest/gtest.h>

class HandNetwork : public Network
{
public:
    // A link to a game server, as that one sees it.
    struct Link
    {
        std::string url;
        SocketEvents events;
        bool open = false;
        bool gone = false; // the client has let go of it
        std::vector<std::string> sent{};
    };

    // Answers the oldest open request whose address holds `part`.
    void answer(std::string_view part, std::string_view body, int status = 200)
    {
        const auto found = std::ranges::find_if(
            asked_, [part](const auto& request) { return request->url.find(part) != std::string::npos; });
        ASSERT_NE(found, asked_.end()) << "nobody has asked for " << part;
        const auto request = *found;
        asked_.erase(found);
        due_.push_back([request, reply = HttpReply{status, std::string(body)}] { request->then(reply); });
    }
    [[nodiscard]] std::string asks(std::string_view part) const // the whole address; empty if nobody does
    {
        for (const auto& request : asked_)
            if (request->url.find(part) != std::string::npos)
                return request->url;
        return "";
    }
    // The last link that was asked for; nothing before the first.
    [[nodiscard]] const std::shared_ptr<Link>& link() const { return link_; }
    void forgetLink() { link_.reset(); }
    void accept()
    {
        due_.push_back([link = link_] {
            link->open = true;
            link->events.onOpen();
        });
    }
    void say(int code, std::string_view content)
    {
        due_.push_back([link = link_, text = concat(R"({"t":)", code, R"(,"v":1,"c":)", content, '}')] {
            if (!link->gone)
                link->events.onMessage(text);
        });
    }
    void drop()
    {
        due_.push_back([link = link_] {
            link->open = false;
            link->events.onClose();
        });
    }

    [[nodiscard]] Scoped get(const std::string& url, Reply then) override
    {
        const auto request = std::make_shared<Asked>(Asked{url, std::move(then)});
        asked_.push_back(request);
        return Scoped([this, request] { std::erase(asked_, request); });
    }
    [[nodiscard]] Scoped download(const std::string&, const std::filesystem::path&, Progress, Reply) override
    {
        return {};
    }
    [[nodiscard]] std::unique_ptr<Socket> connect(const std::string& url, SocketEvents events) override
    {
        link_ = std::make_shared<Link>(Link{.url = url, .events = std::move(events)});
        return std::make_unique<End>(link_);
    }
    void poll() override
    {
        for (const auto& happen : std::exchange(due_, {}))
            happen();
    }

private:
    struct Asked
    {
        std::string url;
        Reply then;
    };
    class End : public Socket
    {
    public:
        explicit End(std::shared_ptr<Link> link) : link_(std::move(link)) {}
        ~End() override { link_->gone = true; }
        [[nodiscard]] bool isOpen() const override { return link_->open; }
        void send(std::string text) override { link_->sent.push_back(std::move(text)); }

    private:
        std::shared_ptr<Link> link_;
    };

    std::vector<std::shared_ptr<Asked>> asked_;
    std::shared_ptr<Link> link_;
    std::vector<std::function<void()>> due_;
};
