#include "engine/ui/services.hpp"

UiServices& uiServices()
{
    static thread_local UiServices services;
    return services;
}

void openPage(std::string_view address)
{
    const UiServices& services = uiServices();
    if (isWebAddress(address) && !services.browser(address) && services.withoutBrowser)
        services.withoutBrowser(address);
}
