/*
 * Opens windows for messages that the server sends unasked. OpensUnasked objects fill one list,
 * and each display's Unasked listens for the entries whose scenes include its own.
 */
#include "display/unasked.hpp"

#include "display/display.hpp"

namespace {

struct Window
{
    MsgCode code;
    unsigned scenes;
    void (*open)(const Content&);
};

std::vector<Window>& windows()
{
    // Local to the function, so that it exists for the first registration, whichever file that
    // comes from.
    static std::vector<Window> all; // filled before main()
    return all;
}

class Unasked : public DisplayPart
{
public:
    explicit Unasked(Display& display) : DisplayPart(display)
    {
        for (const Window& window : windows())
            if (window.scenes & display.scene())
                on(window.code, [open = window.open](const Content& content) {
                    if (!content.isAnswer())
                        open(content);
                });
    }
};
const OnDisplay<Unasked> unasked(EVERYWHERE);

} // namespace

OpensUnasked::OpensUnasked(MsgCode code, unsigned scenes, void (*open)(const Content&))
{
    windows().push_back({code, scenes, open});
}
