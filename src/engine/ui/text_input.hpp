// Where the player writes. A tap gives it the stage's focus; the window's text and keys then come here
// through connectTyping.
#pragma once

#include "engine/scene/stage.hpp"
#include "engine/ui/image.hpp"
#include "engine/ui/panel.hpp"

class TextInput : public Panel
{
public:
    enum class Event
    {
        Began,
        Changed,
        Return,
        Ended
    };

    TextInput();

    // Silent. Also right inside of an event of this input.
    void setText(std::string_view text);
    // The same, but the first key takes its place.
    void propose(std::string_view text);
    [[nodiscard]] const std::string& text() const { return text_; }
    void setPlaceholder(std::string_view text);
    void setLimit(int characters); // 0: none
    void setNumeric(bool numeric) { numeric_ = numeric; }
    void setMasked(bool masked);
    void setManyLines(bool manyLines);

    void onChange(std::function<void(const std::string&)> call) { change_ = std::move(call); }
    void onReturn(std::function<void()> call) { return_ = std::move(call); }
    void onEvent(std::function<void(Event)> call) { event_ = std::move(call); }

    void selectAll(); // what is typed takes its place
    void begin();     // takes the focus
    void end();
    [[nodiscard]] bool editing() const { return editing_; }

    // --- What the keyboard sends ---
    void type(std::string_view text);
    // What an input method is still working on; shown at the cursor, not yet part of the text.
    void compose(std::string_view text);
    void key(const Key& key);
    [[nodiscard]] Rect cursorOnStage() const;

    Answer touch(Touch& touch) override;

protected:
    TextInput(const TextInput& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new TextInput(*this)); }
    void onResize() override;
    void onExit() override;
    void onClicked() override;

private:
    [[nodiscard]] std::string_view selection() const;
    void replaceSelection(std::string_view text);
    void erase(std::size_t to); // the selection, or all from the cursor to there
    void insert(std::string_view text);
    void moveCursor(std::size_t to, bool select);
    [[nodiscard]] std::optional<std::size_t> targetOf(const Key& key) const;
    void shortcut(std::string_view letter);
    void finishLine();
    void tell(Event event);
    void refresh();

    [[nodiscard]] std::string shown() const;
    [[nodiscard]] std::size_t toShown(std::size_t byte) const;
    [[nodiscard]] std::size_t toText(std::size_t byte) const;
    void breakLines(std::string_view text, float width);
    [[nodiscard]] std::string_view line(std::string_view text, std::size_t index) const;
    [[nodiscard]] Vec2 cursorPlace(std::size_t byte) const;
    [[nodiscard]] std::size_t byteAtPlace(Vec2 place) const;
    [[nodiscard]] Vec2 inField(Vec2 onStage) const;
    [[nodiscard]] float topGap() const;

    std::string text_;
    std::string composing_;
    std::string placeholder_;
    TextStyle style_ = textLook("text");
    std::size_t cursor_ = 0;            // bytes of text_
    std::size_t mark_ = 0;              // the other end of the selection
    std::vector<std::size_t> lines_{0}; // where each begins in the shown text
    Vec2 scrolled_;
    int limit_ = 0;
    bool numeric_ = false;
    bool masked_ = false;
    bool manyLines_ = false;
    bool editing_ = false;
    bool proposed_ = false; // nobody has touched the text yet
    Weak<Node> others_;
    std::function<void(Event)> event_;
    std::function<void(const std::string&)> change_;
    std::function<void()> return_;
};

class Window;
// Sends a key to the input that has the focus, or else to whoever listens to the stage's keys.
void pressKey(Stage& stage, const Key& key);
// Does so with all that the window hears, and shows a phone's keyboard while somebody types; for as long as
// the handle lives.
[[nodiscard]] Scoped connectTyping(Window& window, Stage& stage);
