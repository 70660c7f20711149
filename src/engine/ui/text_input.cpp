#include "engine/ui/text_input.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/shapes.hpp"
#include "engine/draw/window.hpp"

#include <algorithm>
#include <climits>
#include <utility>

namespace {

constexpr std::string_view FIELD = "Panel_field";
constexpr std::string_view BULLET = "\u2022";
constexpr float CURSOR_WIDTH = 2;
constexpr float SMALLEST_PLACEHOLDER = 14;
constexpr Colour SELECTION{85, 191, 178, 110};

// Whether this character is drawn together with the one before it.
bool joinsBefore(char32_t c)
{
    return (c >= 0x300 && c <= 0x36F) || (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0x1F3FB && c <= 0x1F3FF) ||
           c == 0x200D;
}

std::size_t stepForwards(std::string_view text, std::size_t byte)
{
    if (byte >= text.size())
        return text.size();
    char32_t last = nextCodePoint(text, byte);
    while (byte < text.size()) {
        std::size_t behind = byte;
        const char32_t next = nextCodePoint(text, behind);
        if (!joinsBefore(next) && last != 0x200D)
            break;
        last = next;
        byte = behind;
    }
    return byte;
}

std::size_t stepBackwards(std::string_view text, std::size_t byte)
{
    std::size_t before = 0;
    for (std::size_t at = 0; at < byte; at = stepForwards(text, at))
        before = at;
    return before;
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
    Node* screen = &from;
    while (screen->parent() && screen->parent()->parent())
        screen = screen->parent();
    std::vector<TextInput*> inputs;
    collectInputs(*screen, inputs);
    if (backwards)
        std::ranges::reverse(inputs);
    const auto here = std::ranges::find(inputs, &from);
    if (here == inputs.end())
        return;
    TextInput& next = here + 1 == inputs.end() ? *inputs.front() : **(here + 1);
    next.key("Ctrl+A"); // what is typed there takes the place of what it held
    next.begin();
}

// Any other touch ends the typing, and still reaches what it was meant for.
class OtherTouches : public WidgetOf<Node>
{
public:
    explicit OtherTouches(TextInput& input) : input_(&input)
    {
        setZOrder(INT_MAX);
        setSwallowing(false);
        setTakesTouches(true);
    }
    [[nodiscard]] bool hit(Vec2) const override { return true; }
    Answer touch(Touch& touch) override
    {
        if (!input_)
            remove();
        else if (touch.phase == Phase::Began && !input_->hit(input_->fromStage(touch.position)))
            static_cast<TextInput&>(*input_).end();
        return Answer::Pass;
    }

private:
    Weak<Node> input_;
};

} // namespace

TextInput::TextInput()
{
    setTakesTouches(true);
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
    refresh();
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
    if (event == Event::Return && alive)
        if (const auto call = return_)
            call();
    if (alive)
        if (const auto call = event_)
            call(event);
}

void TextInput::type(std::string_view text)
{
    composing_.clear();
    replaceSelection(text);
}

void TextInput::compose(std::string_view text)
{
    composing_ = text;
    refresh();
}

void TextInput::replaceSelection(std::string_view text)
{
    const std::size_t from = std::min(cursor_, mark_);
    const std::size_t to = std::max(cursor_, mark_);
    std::string added;
    std::size_t room = limit_ > 0 ? std::size_t(limit_) : SIZE_MAX;
    room -= std::min(room, countCharacters(text_) -
                               countCharacters(std::string_view(text_).substr(from, to - from)));
    for (std::size_t at = 0; at < text.size() && room > 0;) {
        const char32_t c = nextCodePoint(text, at);
        const bool wanted =
            c == '\n' ? manyLines_ : c >= ' ' && c != 127 && (!numeric_ || (c >= '0' && c <= '9'));
        if (wanted) {
            appendUtf8(added, c);
            --room;
        }
    }
    if (added.empty() && from == to)
        return;
    text_.replace(from, to - from, added);
    cursor_ = mark_ = from + added.size();
    refresh();
    tell(Event::Changed);
}

void TextInput::moveCursor(std::size_t to, bool select)
{
    cursor_ = to;
    if (!select)
        mark_ = to;
    refresh();
}

void TextInput::key(std::string_view name)
{
    const bool select = name.starts_with("Shift+");
    if (select)
        name.remove_prefix(6);
    const bool selected = cursor_ != mark_;
    const std::string_view selection = std::string_view(text_).substr(
        std::min(cursor_, mark_), std::max(cursor_, mark_) - std::min(cursor_, mark_));
    const auto erase = [&](std::size_t other) {
        if (!selected)
            mark_ = other;
        if (cursor_ != mark_)
            replaceSelection("");
    };

    if (name == "Backspace") {
        erase(stepBackwards(text_, cursor_));
    } else if (name == "Delete") {
        erase(stepForwards(text_, cursor_));
    } else if (name == "Left") {
        moveCursor(selected && !select ? std::min(cursor_, mark_) : stepBackwards(text_, cursor_), select);
    } else if (name == "Right") {
        moveCursor(selected && !select ? std::max(cursor_, mark_) : stepForwards(text_, cursor_), select);
    } else if (name == "Up" || name == "Down") {
        const Vec2 place = cursorPlace(toShown(cursor_));
        const float toItsMiddle = name == "Up" ? -0.5f : 1.5f; // from the top of this line
        moveCursor(toText(byteAtPlace({place.x, place.y + toItsMiddle * lineHeight(style_)})), select);
    } else if (name == "Home") {
        moveCursor(0, select);
    } else if (name == "End") {
        moveCursor(text_.size(), select);
    } else if (name == "Ctrl+A") {
        mark_ = 0;
        moveCursor(text_.size(), true);
    } else if ((name == "Ctrl+C" || name == "Ctrl+X") && selected && !masked_) {
        Window::setClipboard(std::string(selection));
        if (name == "Ctrl+X")
            replaceSelection("");
    } else if (name == "Ctrl+V") {
        replaceSelection(Window::clipboard());
    } else if (name == "Tab") {
        passFocus(*this, select);
    } else if (name == "Return" || name == "Keypad Enter") {
        if (manyLines_)
            return replaceSelection("\n");
        const Weak<Node> alive(this);
        tell(Event::Return);
        if (alive)
            end();
    } else if (name == "Escape") {
        end();
    }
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
    while (found.ends_with('\n'))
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
    scrolled_.x =
        manyLines_ ? 0 : std::clamp(scrolled_.x, std::max(0.f, place.x + CURSOR_WIDTH - room.width), place.x);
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
    window.onKey = [focus](std::string_view key) {
        if (TextInput* const input = focus())
            input->key(key);
    };
    return stage.scheduler().every(Seconds(0), [&window, focus, typing = false](Seconds) mutable {
        const TextInput* const input = focus();
        if (typing || input)
            window.setTyping(input, input ? input->cursorOnStage() : Rect{});
        typing = input;
    });
}
