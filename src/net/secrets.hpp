#pragma once

#include "engine/base/json.hpp"

// The text of a message for the log: passwords, tokens and the like are masked, however deep they lie.
[[nodiscard]] std::string withoutSecrets(const Json& value);
