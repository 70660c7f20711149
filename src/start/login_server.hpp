// The login server of this build, and what servers are told about this device.
#pragma once

#include "net/login.hpp"

[[nodiscard]] LoginServer loginServer();
[[nodiscard]] msg::Device deviceForServers(std::string qqOpenId = "");
