// A finger that knows nothing of the game: it taps, drags and types wherever it could, in any order, while
// the link breaks and either side dies. Its seed plays the same again, and story() tells what it did last.
#pragma once

#include "tests/play/game.hpp"
#include "tests/soak.hpp"

#include <deque>

class RandomPlayer
{
public:
    RandomPlayer(Game& game, Soak& chance);
    ~RandomPlayer();
    RandomPlayer(const RandomPlayer&) = delete;
    RandomPlayer& operator=(const RandomPlayer&) = delete;

    void act();
    void tap();
    // Trouble is over, and he goes on until he stands in the game again. False if he doesn't get there.
    [[nodiscard]] bool comeToRest();
    // Quits and signs in anew, whatever greets him then.
    void comeBack();

    // The last steps with the seed; a crash tells them too.
    [[nodiscard]] std::string story() const;

private:
    struct Spot
    {
        Node* node = nullptr; // none where nothing can be touched
        Vec2 place;
    };
    [[nodiscard]] Spot anySpot();
    [[nodiscard]] Vec2 anyWay();
    void drag();
    void pinch();
    void suffer();
    bool goOnSigningIn();
    void startAgainIfClosed();
    void note(std::string step);

    Game& game_;
    Soak& chance_;
    std::deque<std::string> steps_;
    Weak<Session> heard_; // whose end of the game is listened to
    Scoped closing_;
    bool closed_ = false;
};
