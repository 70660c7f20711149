// The realm's program dies at any moment, on a real network, and whoever plays comes back as soon as it lives
// again.
#include "engine/io/system_network.hpp"
#include "impatient.hpp"
#include "tests/realm/realm_process.hpp"
#include "tests/soak.hpp"
#include "tests/test_folder.hpp"

#include <thread>

namespace {

class Restart : public testing::Test
{
protected:
    void killRealm() { realm_.reset(); }
    void startRealm() { realm_ = std::make_unique<RealmProcess>(folder_, port_); }

    void playFor(Millis time)
    {
        for (const auto end = now() + time; now() < end;)
            frame();
    }
    [[nodiscard]] bool comesBack()
    {
        static_cast<void>(player_.wasAnswered()); // before
        for (const auto end = now() + 60s; now() < end; frame())
            if (player_.wasAnswered())
                return true;
        ADD_FAILURE() << player_.sees();
        return false;
    }

private:
    static std::chrono::steady_clock::time_point now() { return std::chrono::steady_clock::now(); }

    void frame()
    {
        clock_.pass(20ms); // more than has gone by, so that seconds are enough
        player_.goOn();
        std::this_thread::sleep_for(1ms);
    }

    const TestFolder folder_{"restart"};
    std::unique_ptr<RealmProcess> realm_ = std::make_unique<RealmProcess>(folder_);
    const int port_ = realm_->port();
    SkippingClock clock_;
    SystemNetwork network_;
    Impatient player_{clock_, network_, folder_, port_};
};

TEST_F(Restart, WhoPlaysComesBackHoweverOftenTheRealmDies)
{
    Soak chance(3);
    SCOPED_TRACE(chance.name());
    while (chance.goesOn()) {
        playFor(Millis(chance.below(500)));
        killRealm();
        playFor(Millis(chance.below(300)));
        startRealm();
        if (chance.below(2) == 0) {
            ASSERT_TRUE(comesBack());
        }
    }
    EXPECT_TRUE(comesBack());
}

} // namespace
