/*
 * Plays the channel's server: when the simulated phone has a payment, the pay server is notified,
 * and its verdict lets the phone finish that payment.
 */
#include "pay/simulated_channel.hpp"

#include "engine/io/native_store.hpp"
#include "engine/io/url.hpp"
#include "net/stores.hpp"

namespace pay {

Scoped simulateChannelServer(SimulatedPhone& phone, Network& network, const std::string& payServer)
{
    // Holds the running requests, which would otherwise end with the callback that starts them.
    const auto notices = std::make_shared<std::map<std::string, Scoped>>(); // by their receipts
    phone.channelIsPaid = [&phone, &network, payServer, notices](std::string_view order,
                                                                 std::string_view paidWith) {
        const std::string receipt(paidWith);
        const UrlWriter notice =
            UrlWriter(concat(payServer, CHANNEL_NOTICE_PATH)).with("orderId", order).with("receipt", receipt);
        // Without a verdict the payment stays unfinished, and is told again at the next sign-in.
        (*notices)[receipt] = network.get(notice.text(), [&phone, receipt](const HttpReply& reply) {
            // A reply without "rs" reads as -1 and so counts as no verdict; 0 and above finish the
            // payment.
            if (reply.json()["rs"].toInt(-1) >= 0)
                phone.call(native::finishPayment.android, JsonWriter().member("data", receipt).text());
        });
    };
    return Scoped([&phone] { phone.channelIsPaid = {}; });
}

} // namespace pay
