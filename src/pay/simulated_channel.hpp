// For the simulated phone: the publishing channel's own server, which tells the pay server of each payment.
#pragma once

#include "engine/io/network.hpp"
#include "engine/io/simulated_phone.hpp"

namespace pay {

// Until the handle ends.
[[nodiscard]] Scoped simulateChannelServer(SimulatedPhone& phone, Network& network,
                                           const std::string& payServer);

} // namespace pay
