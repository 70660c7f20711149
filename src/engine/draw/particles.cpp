/*
 * Reads kinds of particles from text files and lets them fly. Each kind is read once and then
 * shared by its nodes, which keep a pointer to it. An action on the node moves the clock: it ages
 * and moves the particles, drops those whose life is over and throws new ones, and painting shows
 * what is there.
 */
#include "engine/draw/particles.hpp"

#include "engine/base/log.hpp"
#include "engine/draw/paint.hpp"
#include "engine/io/files.hpp"

#include <map>
#include <numbers>
#include <random>

// What a file leaves out keeps the value given here. Without a picture nothing is painted.
struct ParticleKind
{
    struct Span
    {
        float from = 0;
        float to = 0;
    };
    const Picture* picture = nullptr;
    float burst = 0;  // so many at once
    float stream = 0; // or so many each second
    Span life{1, 1};  // seconds
    Span size{16, 16};
    Span speed;
    Span angle{0, 360}; // of the flight: 0 is to the right, 90 upwards
    Span spin;          // degrees a second
    float gravity = 0;
    float fade = 0.3f; // the last part of a life, in which it fades

    void read(std::string_view line, std::string_view file);
    [[nodiscard]] float reach() const
    {
        // The farthest a particle can get, from its greatest speed, its longest life and the pull
        // of gravity. Speed 100, life 2, gravity 50 and size 16 give 200 + 100 + 16 = 316.
        return speed.to * life.to + std::abs(gravity) * life.to * life.to / 2 + size.to;
    }
};

namespace {

constexpr float DEGREE = std::numbers::pi_v<float> / 180;

float pick(ParticleKind::Span span)
{
    static thread_local std::minstd_rand random; // always the same, so that a picture can be taken again
    // The distribution needs `from` to be no greater than `to`; ParticleKind::read refuses a span
    // that breaks this.
    return std::uniform_real_distribution(span.from, span.to)(random);
}

const ParticleKind& kindOf(std::string_view name)
{
    // Entries of a map keep their place when others are added, so the references given out remain
    // good.
    static std::map<std::string, ParticleKind, std::less<>> known;
    const auto found = known.find(name);
    if (found != known.end())
        return found->second;
    // The entry is made before the file is read, so a missing file is reported once. Its kind
    // throws nothing, and a node of it removes itself at its first step.
    ParticleKind& kind = known[std::string(name)];
    const std::string file = concat("art/particles/", name, ".txt");
    std::string problem;
    if (const auto text = resources().read(file, &problem)) {
        for (const std::string_view line : split(*text, '\n'))
            kind.read(trim(line.substr(0, line.find('#'))), file);
    } else {
        logWarning("there are no particles ", name, ": ", problem);
    }
    return kind;
}

} // namespace

void ParticleKind::read(std::string_view line, std::string_view file)
{
    if (line.empty())
        return;
    // Several blanks in a row leave empty words, which would otherwise shift the values.
    std::vector<std::string_view> words = split(line, ' ');
    std::erase(words, "");
    const std::string_view key = words.front();
    const std::string_view value = words.size() > 1 ? words[1] : "";
    if (key == "picture") {
        picture = &textures().picture(value);
        return;
    }
    const std::map<std::string_view, float*> numbers{
        {"burst", &burst}, {"stream", &stream}, {"gravity", &gravity}, {"fade", &fade}};
    const std::map<std::string_view, Span*> spans{
        {"life", &life}, {"size", &size}, {"speed", &speed}, {"angle", &angle}, {"spin", &spin}};
    const auto number = numbers.find(key);
    const auto span = spans.find(key);
    const auto first = parseNumber(value);
    // The last word is the upper end, so "size 16" means from 16 to 16 and "size 12 20" from 12 to
    // 20. An unknown word or a span that runs backwards is reported and changes nothing.
    const auto second = parseNumber(words.back());
    if (first && number != numbers.end())
        *number->second = float(*first);
    else if (first && second && *first <= *second && span != spans.end())
        *span->second = {float(*first), float(*second)};
    else
        logError(file, ": can't read \"", line, "\"");
}

// Lets the particles fly as long as their node lives.
class Particles::Flight : public Action
{
public:
    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        static_cast<Particles&>(node).advance(float(time.count()));
        return std::nullopt;
    }
    void rewind() override {}
};

Particles::Particles(std::string_view kind) : kind_(&kindOf(kind))
{
    setPaints(true, kind_->reach());
    // A burst is owed here and thrown at the first step, by when the node may have been given the
    // size that the particles start in.
    due_ = kind_->burst;
    run(std::make_unique<Flight>());
}

// A copy starts afresh: particles in flight stay with the original, and the burst is owed again.
Particles::Particles(const Particles& other) : Node(other), kind_(other.kind_), colour_(other.colour_)
{
    due_ = kind_->burst;
    run(std::make_unique<Flight>());
}

void Particles::throwOne()
{
    const float angle = pick(kind_->angle) * DEGREE;
    const float speed = pick(kind_->speed);
    Particle& particle = particles_.emplace_back();
    particle.position = {pick({0, size().width}), pick({0, size().height})};
    particle.speed = {std::cos(angle) * speed, std::sin(angle) * speed};
    particle.life = pick(kind_->life);
    particle.size = pick(kind_->size);
    particle.spin = pick(kind_->spin);
}

void Particles::advance(float seconds)
{
    // Those in flight move before new ones are thrown, so a new particle is first painted at its
    // start with age 0.
    for (Particle& particle : particles_) {
        particle.age += seconds;
        particle.speed.y -= kind_->gravity * seconds;
        particle.position += particle.speed * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
    // After a long pause a stream doesn't throw all at once what it owes.
    due_ += kind_->stream * std::min(seconds, kind_->life.to);
    // The fraction is kept for the next step: 20 a second at 0.016 seconds owes 0.32 each time and
    // throws at the fourth. With a longest life of 2, a pause of 10 seconds owes 40 and not 200.
    for (; due_ >= 1; --due_)
        throwOne();
    // This comes last, after throwing, or a burst would be gone before it began.
    if (kind_->stream <= 0 && particles_.empty())
        remove();
}

void Particles::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (!kind_->picture)
        return;
    const Size picture = kind_->picture->size;
    for (const Particle& particle : particles_) {
        const float left = 1 - particle.age / particle.life;
        Colour tint = colour * colour_;
        // With a fade of 0.3 the colour is full until 0.3 of the life is left and half as strong
        // at 0.15. The lower bound avoids dividing by a fade of 0.
        tint.a = std::uint8_t(float(tint.a) * std::min(1.f, left / std::max(kind_->fade, 0.001f)));
        const float cosine = std::cos(particle.angle * DEGREE);
        const float sine = std::sin(particle.angle * DEGREE);
        // Turns the particle about its own middle and then moves it to its place.
        const Transform turned{cosine, sine, -sine, cosine, particle.position.x, particle.position.y};
        // The size is the height, and the width follows: 40 by 20 at size 10 is shown as 20 by 10.
        const Size shown = picture * (particle.size / picture.height);
        paintPicture(canvas, place * turned, *kind_->picture,
                     {-shown.width / 2, -shown.height / 2, shown.width, shown.height}, tint, Look::Plain);
    }
}
