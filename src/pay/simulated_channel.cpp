#include "pay/simulated_channel.hpp"

#include "engine/io/url.hpp"
#include "net/stores.hpp"

namespace pay {

Scoped simulateChannelServer(SimulatedPhone& phone, Network& network, const std::string& payServer)
{
    phone.channelIsPaid = [&network, payServer, notices = std::make_shared<std::vector<Scoped>>()](
                              std::string_view order, std::string_view receipt) {
        const UrlWriter notice =
            UrlWriter(concat(payServer, CHANNEL_NOTICE_PATH)).with("orderId", order).with("receipt", receipt);
        notices->push_back(network.get(notice.text(), [](const HttpReply&) {}));
    };
    return Scoped([&phone] { phone.channelIsPaid = {}; });
}

} // namespace pay
