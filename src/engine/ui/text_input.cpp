#include "engine/ui/text_input.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/shapes.hpp"
#include "engine/draw/text_block.hpp"
#include "engine/draw/window.hpp"

#include <algorithm>
#include <climits>
#include <utility>

namespace {

constexpr std::string_view FIELD = "Panel_field";
constexpr std::string_view BULLET = "\u2022";
constexpr float CURSOR_WIDTH = 2;
constexpr float SMALLEST_PLACEHOLDER = 14;
constexpr float BEYOND = 1'000'000; // the end of every line
constexpr std::string_view GAPS = " \n"; // between words
constexpr Colour SELECTION{85, 191, 178, 110};

// Where the next character ends or, with Ctrl, the next word.
std::size_t stepForwards(std::string_view text, std::size_t byte, bool byWord)
{
    if (byWord)
        return std::min(text.find_first_of(GAPS, text.find_first_not_of(GAPS, byte)), text.size());
    const std::vector<std::size_t> ends = characterEnds(text);
    const auto end = std::ranges::upper_bound(ends, byte);
    return end == ends.end() ? text.size() : *end;
}

std::size_t stepBackwards(std::string_view text, std::size_t byte, bool byWord)
{
    if (byWord) {
        text = text.substr(0, byte);
        return text.substr(0, text.find_last_not_of(GAPS) + 1).find_last_of(GAPS) + 1;
    }
    const std::vector<std::size_t> ends = characterEnds(text);
    const auto end = std::ranges::lower_bound(ends, byte);
    return end == ends.begin() ? 0 : *std::prev(end);
}

void collectInputs(Node& node, std::vector<TextInput*>& inputs)
{
    if (!node.visible())
        return;
    if (auto* const input = dynamic_cast<TextInput*>(&node); input && input->enabled() && !input->locked())
        inputs.push_back(input);
    for (const NodePtr& child : node.children())
        collectInputs(*child, inputs);
}

// Round the inputs of one screen, and never to those of another that lies beneath it.
void passFocus(TextInput& from, bool backwards)
{
    std::vector<TextInput*> inputs;
    collectInputs(windowOf(from), inputs);
    if (backwards)
        std::ranges::reverse(inputs);
    const auto here = std::ranges::find(inputs, &from);
    if (here == inputs.end())
        return;
    TextInput& next = here + 1 == inputs.end() ? *inputs.front() : **(here + 1);
    next.selectAll();
    next.begin();
}

// Any other touch ends the typing, and still reaches what it was meant for. Where only the input's own window
// lies, it was meant to put the keyboard away: that window doesn't close with what has been typed.
class OtherTouches : public WidgetOf<Node>
{
public:
    explicit OtherTouches(TextInput& input) : input_(&input)
    {
        setZOrder(INT_MAX);
        setSwallowing(false);
        setEnabled(true);
    }
    [[nodiscard]] bool hit(Vec2) const override { return true; }
    Answer touch(Touch& touch) override
    {
        if (!input_) {
            remove();
            return Answer::Pass;
        }
        auto& input = static_cast<TextInput&>(*input_);
        if (touch.phase != Phase::Began || input.hit(input.fromStage(touch.position)))
            return Answer::Pass;
        const std::vector<Node*> found = touchablesAt(stage()->scene(), touch.position); // this one first
        const bool isBeside = found.size() > 1 && input.isInside(*found[1]);
        const bool isWritten = !input.text().empty();
        input.end();
        return isBeside && isWritten ? Answer::Keep : Answer::Pass;
    }

private:
    Weak<Node> input_;
};

} // namespace

TextInput::TextInput()
{
    setEnabled(true);
    setLook("input");
}

TextInput::TextInput(const TextInput& other)
    : Panel(other), text_(other.text_), placeholder_(other.placeholder_), style_(other.style_),
      limit_(other.limit_), numeric_(other.numeric_), masked_(other.masked_), manyLines_(other.manyLines_)
{}

// --- What it holds ---

void TextInput::setText(std::string_view text)
{
    text_ = text;
    cursor_ = mark_ = text_.size();
    proposed_ = false;
    refresh();
}

void TextInput::propose(std::string_view text)
{
    setText(text);
    proposed_ = true;
}

void TextInput::setPlaceholder(std::string_view text)
{
    placeholder_ = text;
    refresh();
}

void TextInput::setLimit(int characters)
{
    limit_ = characters;
}

void TextInput::setMasked(bool masked)
{
    masked_ = masked;
    refresh();
}

void TextInput::setManyLines(bool manyLines)
{
    manyLines_ = manyLines;
    refresh();
}

void TextInput::onResize()
{
    Panel::onResize();
    refresh();
}

// --- Typing ---

void TextInput::begin()
{
    if (editing_ || !stage())
        return;
    if (auto* const other = dynamic_cast<TextInput*>(stage()->focus()))
        other->end();
    editing_ = true;
    stage()->setFocus(this);
    others_ = &stage()->scene().make<OtherTouches>(*this);
    if (masked_ || std::exchange(proposed_, false)) // nobody goes on with dots
        selectAll();
    refresh();
    tell(Event::Began);
}

void TextInput::end()
{
    if (!std::exchange(editing_, false))
        return;
    composing_.clear();
    if (stage() && stage()->focus() == this)
        stage()->setFocus(nullptr);
    if (others_)
        others_->remove();
    mark_ = cursor_;
    refresh();
    tell(Event::Ended);
}

void TextInput::onExit()
{
    if (!std::exchange(editing_, false))
        return;
    composing_.clear();
    if (others_)
        others_->remove();
    refresh(); // it may come back
}

void TextInput::tell(Event event)
{
    const Weak<Node> alive(this);
    if (event == Event::Changed)
        if (const auto call = change_)
            call(text_);
    if (alive)
        if (const auto call = event_)
            call(event);
}

void TextInput::type(std::string_view text)
{
    composing_.clear();
    insert(text);
}

void TextInput::compose(std::string_view text)
{
    composing_ = text;
    refresh();
}

std::string_view TextInput::selection() const
{
    const auto [from, to] = std::minmax(cursor_, mark_);
    return std::string_view(text_).substr(from, to - from);
}

void TextInput::replaceSelection(std::string_view text)
{
    const std::size_t from = std::min(cursor_, mark_);
    text_.replace(from, selection().size(), text);
    cursor_ = mark_ = from + text.size();
    refresh();
    tell(Event::Changed);
}

void TextInput::erase(std::size_t to)
{
    if (cursor_ == mark_)
        mark_ = to;
    if (cursor_ != mark_)
        replaceSelection("");
}

// As much of the text as the field takes. Nothing that it takes leaves the selection alone.
void TextInput::insert(std::string_view text)
{
    std::string added;
    std::size_t room = limit_ > 0 ? std::size_t(limit_) : SIZE_MAX;
    room -= std::min(room, countCharacters(text_) - countCharacters(selection()));
    for (std::size_t at = 0; at < text.size() && room > 0;) {
        char32_t c = nextCodePoint(text, at);
        if (!manyLines_ && c < ' ') { // the words of several lines stay apart on one
            at = text.find_first_not_of("\t\r\n", at);
            c = !added.empty() && at < text.size() ? ' ' : 0;
        }
        const bool wanted =
            c == '\n' ? manyLines_ : c >= ' ' && c != 127 && (!numeric_ || (c >= '0' && c <= '9'));
        if (wanted) {
            appendUtf8(added, c);
            --room;
        }
    }
    if (!added.empty())
        replaceSelection(added);
}

void TextInput::moveCursor(std::size_t to, bool select)
{
    cursor_ = to;
    if (!select)
        mark_ = to;
    refresh();
}

void TextInput::selectAll()
{
    mark_ = 0;
    moveCursor(text_.size(), true);
}

void TextInput::key(const Key& key)
{
    if (key.name == "Backspace")
        erase(stepBackwards(text_, cursor_, key.control));
    else if (key.name == "Delete")
        erase(stepForwards(text_, cursor_, key.control));
    else if (key.name == "Tab")
        passFocus(*this, key.shift);
    else if (key.name == "Return")
        finishLine();
    else if (key.name == "Escape")
        end();
    else if (const auto target = targetOf(key))
        moveCursor(*target, key.shift);
    else if (key.control)
        shortcut(key.name);
}

// Where a key takes the cursor, if it is one that does.
std::optional<std::size_t> TextInput::targetOf(const Key& key) const
{
    const bool leavesSelection = cursor_ != mark_ && !key.shift;
    const Vec2 place = cursorPlace(toShown(cursor_));
    const auto at = [&](float x, float lines) {
        return toText(byteAtPlace({x, place.y + (lines + 0.5f) * lineHeight(style_)}));
    };
    if (key.name == "Left")
        return leavesSelection ? std::min(cursor_, mark_) : stepBackwards(text_, cursor_, key.control);
    if (key.name == "Right")
        return leavesSelection ? std::max(cursor_, mark_) : stepForwards(text_, cursor_, key.control);
    if (key.name == "Up")
        return at(place.x, -1);
    if (key.name == "Down")
        return at(place.x, 1);
    if (key.name == "Home")
        return key.control ? 0 : at(0, 0);
    if (key.name == "End")
        return key.control ? text_.size() : at(BEYOND, 0);
    return std::nullopt;
}

void TextInput::shortcut(std::string_view letter)
{
    if (letter == "A")
        return selectAll();
    if (letter == "V")
        return insert(Window::clipboard());
    if ((letter != "C" && letter != "X") || selection().empty() || masked_)
        return;
    Window::setClipboard(std::string(selection()));
    if (letter == "X")
        replaceSelection("");
}

void TextInput::finishLine()
{
    if (manyLines_)
        return insert("\n");
    const Weak<Node> alive(this);
    tell(Event::Return);
    if (alive)
        end();
    if (const auto call = alive ? return_ : nullptr)
        call(); // and may begin again
}

Answer TextInput::touch(Touch& touch)
{
    if (touch.phase == Phase::Began && !locked() && editing_)
        moveCursor(toText(byteAtPlace(inField(touch.position))), false);
    else if (touch.phase == Phase::Moved && editing_)
        moveCursor(toText(byteAtPlace(inField(touch.position))), true);
    return Panel::touch(touch);
}

void TextInput::onClicked()
{
    begin();
}

// --- How it is shown ---

// Masked texts show a dot for each character, so places in the two texts differ.
std::size_t TextInput::toShown(std::size_t byte) const
{
    return masked_ ? countCharacters(std::string_view(text_).substr(0, byte)) * BULLET.size() : byte;
}

std::size_t TextInput::toText(std::size_t byte) const
{
    if (!masked_)
        return std::min(byte, text_.size());
    std::size_t at = 0;
    for (std::size_t passed = 0; passed + BULLET.size() <= byte && at < text_.size(); passed += BULLET.size())
        (void)nextCodePoint(text_, at);
    return at;
}

std::string TextInput::shown() const
{
    std::string text = text_;
    if (masked_) {
        text.clear();
        for (std::size_t i = countCharacters(text_); i > 0; --i)
            text += BULLET;
    }
    return text.insert(toShown(cursor_), composing_);
}

void TextInput::breakLines(std::string_view text, float width)
{
    lines_.clear();
    if (!manyLines_)
        return lines_.push_back(0);
    for (const TextLine& line : breakText(text, style_, {.width = width}, width))
        lines_.push_back(std::size_t(line.text.data() - text.data()));
}

std::string_view TextInput::line(std::string_view text, std::size_t index) const
{
    const std::size_t end = index + 1 < lines_.size() ? lines_[index + 1] : text.size();
    std::string_view found = text.substr(lines_[index], end - lines_[index]);
    // Behind what breaks the line the cursor already stands on the next one.
    if (found.ends_with('\n') || (index + 1 < lines_.size() && found.ends_with(' ')))
        found.remove_suffix(1);
    return found;
}

// From the upper left of the text, downwards.
Vec2 TextInput::cursorPlace(std::size_t byte) const
{
    const std::string text = shown();
    std::size_t index = lines_.size() - 1;
    while (index > 0 && lines_[index] > byte)
        --index;
    const std::string_view found = line(text, index);
    return {cursorOffset(found, style_, std::min(byte - lines_[index], found.size())),
            float(index) * lineHeight(style_)};
}

std::size_t TextInput::byteAtPlace(Vec2 place) const
{
    const std::string text = shown();
    const int index = std::clamp(int(place.y / lineHeight(style_)), 0, int(lines_.size()) - 1);
    return lines_[std::size_t(index)] + byteAt(line(text, std::size_t(index)), style_, place.x);
}

Vec2 TextInput::inField(Vec2 onStage) const
{
    const Vec2 own = fromStage(onStage);
    const Rect room = inside();
    return {own.x - room.x + scrolled_.x, room.top() - own.y - topGap() + scrolled_.y};
}

float TextInput::topGap() const
{
    return manyLines_ ? 0 : (inside().height - lineHeight(style_)) / 2;
}

Rect TextInput::cursorOnStage() const
{
    const Vec2 place = cursorPlace(toShown(cursor_)) - scrolled_;
    const Rect room = inside();
    const float height = lineHeight(style_);
    return toStage().bounds(
        {room.x + place.x, room.top() - topGap() - place.y - height, CURSOR_WIDTH, height});
}

void TextInput::refresh()
{
    Node* field = find(FIELD);
    if (!field) {
        field = &make<Node>(FIELD);
        field->setClips(true);
    }
    field->removeChildren();
    const Rect room = inside();
    field->setPosition(room.origin());
    field->setSize(room.size());

    const std::string text = shown();
    breakLines(text, room.width);
    const float height = lineHeight(style_);
    const std::size_t cursor = toShown(cursor_) + composing_.size();
    const Vec2 place = cursorPlace(cursor);
    const auto beyondRoom = [&](float x) { return std::max(0.f, x + CURSOR_WIDTH - room.width); };
    const float furthest = beyondRoom(measureText(text, style_).width); // what has become short is seen again
    scrolled_.x =
        manyLines_ ? 0 : std::clamp(std::min(scrolled_.x, furthest), beyondRoom(place.x), place.x);
    scrolled_.y =
        manyLines_ ? std::clamp(scrolled_.y, std::max(0.f, place.y + height - room.height), place.y) : 0;
    const auto put = [&](Node& node, Vec2 at) {
        node.setPosition({at.x - scrolled_.x, room.height - topGap() - at.y + scrolled_.y - height});
    };

    if (text.empty() && !placeholder_.empty() && !editing_) {
        auto& label = field->make<Label>(placeholder_, textLook("text soft"));
        label.setBox(room.size());
        label.setAlign(Align::Start, manyLines_ ? Align::Start : Align::Middle);
        label.setSmallestSize(SMALLEST_PLACEHOLDER);
        return;
    }
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        const std::string_view found = line(text, i);
        const std::size_t from = std::max(lines_[i], toShown(std::min(cursor_, mark_)));
        const std::size_t to = std::min(lines_[i] + found.size(), toShown(std::max(cursor_, mark_)));
        if (editing_ && from < to) {
            const float left = cursorOffset(found, style_, from - lines_[i]);
            const float right = cursorOffset(found, style_, to - lines_[i]);
            put(field->make<ColourBox>(SELECTION, Size{right - left, height}), {left, float(i) * height});
        }
        if (!found.empty())
            put(field->make<Label>(found, style_), {0, float(i) * height});
    }
    if (editing_) {
        Node& bar = field->make<ColourBox>(style_.colour, Size{CURSOR_WIDTH, height});
        put(bar, place);
        bar.run(act::forever(act::sequence(act::delay(0.5s), act::hide(), act::delay(0.5s), act::show())));
    }
}

void pressKey(Stage& stage, const Key& key)
{
    if (auto* const input = dynamic_cast<TextInput*>(stage.focus()))
        input->key(key);
    else
        stage.keys.call(key);
}

Scoped connectTyping(Window& window, Stage& stage)
{
    const auto focus = [&stage] { return dynamic_cast<TextInput*>(stage.focus()); };
    window.onText = [focus](std::string_view text) {
        if (TextInput* const input = focus())
            input->type(text);
    };
    window.onComposing = [focus](std::string_view text) {
        if (TextInput* const input = focus())
            input->compose(text);
    };
    window.onKey = [&stage](const Key& key) { pressKey(stage, key); };
    struct Typing
    {
        const TextInput* input = nullptr; // to be compared alone: it may be gone
        Rect place{};
    };
    return stage.scheduler().every(Seconds(0), [&window, focus, now = Typing()](Seconds) mutable {
        const TextInput* const input = focus();
        if (std::exchange(now.input, input) != input)
            window.setTyping(input);
        const Rect place = input ? input->cursorOnStage() : now.place;
        if (std::exchange(now.place, place) != place)
            window.setTypingPlace(place);
    });
}
