// Short news about the player's data, shown on whatever scene there is.
#include "kit/income_tips.hpp"
#include "kit/owner.hpp"
#include "kit/tips.hpp"
#include "model/events.hpp"

namespace {

class News : public Owner
{
public:
    News()
    {
        on<ShortNews>([](const ShortNews& news) { showTips(news.text); });
        on<StockReceived>([](const StockReceived& received) { showIncomeTips(received.amount); });
    }
};
const InEverySession<News> news;

} // namespace
