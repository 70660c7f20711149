#include "kit/opener.hpp"

#include "engine/base/log.hpp"

void Provides::stopAtSecond(std::source_location first, std::source_location second)
{
    declaredTwice(concat("the Provides of one opener, in ", first.file_name(), ':', first.line(), " and ",
                         second.file_name(), ':', second.line()));
}
