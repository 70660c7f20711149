#include "engine/ui/services.hpp"

UiServices& uiServices()
{
    static thread_local UiServices services;
    return services;
}
