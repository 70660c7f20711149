// A page from the web. The desktop has a browser for that: the widget shows the address and a tap opens it
// there.
#pragma once

#include "engine/ui/button.hpp"

class WebView : public Button
{
public:
    WebView();
    // Only http and https; false for anything else.
    bool open(std::string_view address);
    [[nodiscard]] const std::string& address() const { return address_; }

protected:
    WebView(const WebView&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new WebView(*this)); }
    void onClicked() override;

private:
    std::string address_;
};
