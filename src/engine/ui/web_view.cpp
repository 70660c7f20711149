#include "engine/ui/web_view.hpp"

#include "engine/io/browser.hpp"
#include "engine/ui/services.hpp"

WebView::WebView()
{
    setLook("web");
}

bool WebView::open(std::string_view address)
{
    if (!isWebAddress(address))
        return false;
    address_ = address;
    setCaption(address);
    return true;
}

void WebView::onClicked()
{
    openPage(address_);
}
