#include "start/updates.hpp"

#include "data/settings_keys.hpp"
#include "engine/base/log.hpp"
#include "model/session.hpp"

std::filesystem::path updateFolder()
{
    return session().device.folder / "zox_update";
}

void delUpdate()
{
    session().device.settings.set(keys::userDefaultVersion, "");
    std::error_code problem;
    std::filesystem::remove_all(updateFolder(), problem);
    if (problem)
        logWarning("the update can't be removed: ", problem.message());
}
