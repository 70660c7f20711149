#include "world/land/ground.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/textures.hpp"
#include "engine/scene/canvas.hpp"
#include "model/session.hpp"
#include "world/land/tile_window.hpp"

#include <array>
#include <span>

namespace {

constexpr Reach REACH{.sides = 160, .above = 150, .below = 90};
constexpr int SOILS = int(Soil::Deep) + 1;
constexpr Vec2 MIRRORS[]{{1, 1}, {1, -1}, {-1, 1}, {-1, -1}};

struct SoilLook
{
    Colour colour;
    std::string_view bits; // what lies about on it
};
constexpr SoilLook SOIL_LOOKS[SOILS]{
    {Colour::hex(0x93C34D), "grass grass daisies buttercups shrub"},
    {Colour::hex(0x89BA4A), "grass shrub stones"},
    {Colour::hex(0xA5C95B), "grass daisies buttercups"},
    {Colour::hex(0xA9CB55), "daisies buttercups poppies grass"},
    {Colour::hex(0x78AE48), "grass shrub stones"},
    {Colour::hex(0x8DB172), "reeds grass"},
    {Colour::hex(0xD9CB7C), "pebbles grass cactus"},
    {Colour::hex(0xF2D9A0), "dunes dunes pebbles cactus"},
    {Colour::hex(0xF7E2B0), "dunes"},
    {Colour::hex(0xC9BCA2), "stones"},
    {Colour::hex(0xEFF5F3), "drift drift stones"},
    {Colour::hex(0xDDEBF0), "drift"},
    {WHITE, "ripples"}, // the sea's pieces have colours of their own
    {Colour::hex(0x2F9FB5), "ripples"},
};

// What the dice of a tile decide.
enum Purpose
{
    SOIL_PIECE,
    RIVER_PIECE,
    ROAD_TURN,
    FIELD_LOOK,
    BIT_COUNT,
    FIRST_BIT // and three for each bit
};

struct Piece
{
    const Picture* picture;
    Vec2 mirror{1, 1};
};
// By the corners that a soil fills, or by the sides where a river leaves: all pieces that show this.
using Forms = std::array<std::vector<Piece>, 16>;

// A shape is named by four letters, which stand for the bits 1, 2, 4 and 8; mirrors exchange them.
struct Letters
{
    std::string_view plain;
    std::string_view across;
    std::string_view over;
};
constexpr Letters CORNERS{"nesw", "nwse", "senw"};
constexpr Letters SIDES{"abcd", "dcba", "badc"};

const Picture* mapPicture(std::string_view name)
{
    return &textures().picture(concat("map/", name));
}

void addForms(Forms& forms, std::string_view shape, const Letters& letters, std::string_view picture)
{
    for (const Vec2 mirror : MIRRORS) {
        unsigned form = 0;
        for (char letter : shape) {
            if (mirror.x < 0)
                letter = letters.across[letters.plain.find(letter)];
            if (mirror.y < 0)
                letter = letters.over[letters.plain.find(letter)];
            form |= 1u << letters.plain.find(letter);
        }
        forms[form].push_back({mapPicture(picture), mirror});
    }
}

Forms soilForms(std::string_view kind)
{
    Forms forms;
    for (const std::string_view shape : {"n", "e", "ne", "ns", "ew", "esw", "nsw", "nesw"})
        for (const int look : {1, 2})
            addForms(forms, shape, CORNERS, concat(kind, '-', shape, '-', look));
    return forms;
}

Forms riverForms()
{
    constexpr std::pair<std::string_view, std::string_view> SHAPES[]{
        {"bd", "straight-1"}, {"bd", "straight-2"}, {"ad", "bend-n"}, {"ab", "bend-e"},
        {"abd", "fork"},      {"abcd", "cross"},    {"a", "spring"}};
    Forms forms;
    for (const auto& [shape, picture] : SHAPES)
        addForms(forms, shape, SIDES, concat("river-", picture));
    return forms;
}

// By the id of the connected form.
std::map<int, Piece> roadPieces(std::string_view kind)
{
    const Picture* const fork = mapPicture(concat(kind, "-fork"));
    const Picture* const straight = mapPicture(concat(kind, "-straight"));
    return {{241, {fork}},
            {242, {fork, {-1, -1}}},
            {243, {fork, {-1, 1}}},
            {244, {fork, {1, -1}}},
            {246, {straight, {-1, 1}}},
            {250, {straight}},
            {255, {mapPicture(concat(kind, "-cross"))}}};
}

// A road that has been connected gets darker and brighter.
Colour pulse()
{
    constexpr Millis HALF = 700ms;
    constexpr int DEPTH = 100;
    const Millis phase = session().device.clock.elapsed() % (2 * HALF);
    const auto light = std::uint8_t(255 - DEPTH * std::min(phase, 2 * HALF - phase) / HALF);
    return {light, light, light};
}

} // namespace

struct GroundPieces
{
    GroundPieces()
    {
        for (int kind = 0; kind < SOILS; ++kind)
            for (const std::string_view name : split(SOIL_LOOKS[kind].bits, ' '))
                bits[std::size_t(kind)].push_back({mapPicture(concat("bit-", name))});
    }

    Forms soil = soilForms("soil");
    Forms sea = soilForms("sea");
    Forms river = riverForms();
    const Picture* mouth = mapPicture("river-mouth");
    std::map<int, Piece> road = roadPieces("road");
    std::map<int, Piece> paved = roadPieces("paved");
    std::vector<Piece> fields{{mapPicture("field-1")}, {mapPicture("field-2")}};
    std::array<std::vector<Piece>, SOILS> bits;
};

namespace {

// One frame's work.
struct GroundPainter
{
    Canvas& canvas;
    const Transform& toCanvas;
    const TilePlaces& places;
    const MapFloor& floor;
    const Terrain& terrain;
    const GroundPieces& pieces;

    void lay(const Piece& piece, Vec2 middle, Colour colour = WHITE) const
    {
        const Picture& picture = *piece.picture;
        const Transform place =
            toCanvas * Transform{piece.mirror.x, 0, 0, piece.mirror.y, middle.x, middle.y};
        const Rect where{picture.drawn.x - picture.size.width / 2, picture.drawn.y - picture.size.height / 2,
                         picture.drawn.width, picture.drawn.height};
        if (canvas.shows(place.bounds(where)))
            canvas.quad(picture.texture, place, where, picture.uv, colour);
    }

    static const Piece& pick(std::span<const Piece> choice, Tile tile, int purpose)
    {
        return choice[std::size_t(tileDice(tile, purpose, int(choice.size())))];
    }

    // Soils lie on the corners where four tiles meet, each kind for the whole view before the next.
    void soils(const TileWindow& window) const
    {
        std::vector<std::pair<Tile, std::array<Soil, 4>>> corners;
        window.forEach([&](Tile at) {
            corners.push_back({at,
                               {terrain.soil(at), terrain.soil({at.x + 1, at.y}),
                                terrain.soil({at.x + 1, at.y + 1}), terrain.soil({at.x, at.y + 1})}});
        });
        for (int kind = int(Soil::Turf) + 1; kind < SOILS; ++kind)
            for (const auto& [at, four] : corners)
                soil(Soil(kind), at, four);
    }

    void soil(Soil kind, Tile at, const std::array<Soil, 4>& four) const
    {
        unsigned form = 0;
        for (std::size_t i = 0; i < four.size(); ++i)
            form |= unsigned(four[i] >= kind) << i;
        // The beach lies under deep water too, unless that is all there is.
        const bool isBeach = kind == Soil::Sea && form != 0 && std::ranges::min(four) < Soil::Deep;
        if (!isBeach && std::ranges::find(four, kind) == four.end())
            return;
        const Forms& forms = kind == Soil::Sea ? pieces.sea : pieces.soil;
        lay(pick(forms[form], at, SOIL_PIECE),
            places.convertToScreenCoord(at) - Vec2{0, places.tile.height / 2}, SOIL_LOOKS[int(kind)].colour);
    }

    void tile(Tile at) const
    {
        const int own = terrain.floor(at);
        if (terrain.river(at) != 0)
            river(at);
        else if (own == FLOOR_FIELD)
            lay(pick(pieces.fields, {at.x / 3, at.y / 3}, FIELD_LOOK), places.convertToScreenCoord(at));
        else if ((own == FLOOR_NONE || own == FLOOR_REEDS) && !isShore(at))
            bits(at);
    }

    void river(Tile at) const
    {
        struct Mouth
        {
            RiverSide side;
            Tile step;
            Vec2 mirror;
        };
        static constexpr Mouth MOUTHS[]{{RIVER_UP_RIGHT, {0, -1}, {1, 1}},
                                        {RIVER_DOWN_RIGHT, {1, 0}, {1, -1}},
                                        {RIVER_DOWN_LEFT, {0, 1}, {-1, -1}},
                                        {RIVER_UP_LEFT, {-1, 0}, {-1, 1}}};
        const Vec2 middle = places.convertToScreenCoord(at);
        lay(pick(pieces.river[terrain.river(at)], at, RIVER_PIECE), middle);
        for (const auto& [side, step, mirror] : MOUTHS)
            if ((terrain.river(at) & side) && terrain.isSea({at.x + step.x, at.y + step.y}))
                lay({pieces.mouth, mirror}, middle);
    }

    [[nodiscard]] bool isShore(Tile at) const
    {
        bool seaNear = false;
        for (int i = 0; i < 9; ++i)
            seaNear = seaNear || terrain.isSea({at.x + i % 3 - 1, at.y + i / 3 - 1});
        return seaNear && !terrain.isSea(at);
    }

    void bits(Tile at) const
    {
        constexpr int COUNTS[]{0, 1, 1, 2};
        const auto stray = [at](int purpose) { return float(tileDice(at, purpose, 71) - 35) / 100; };
        for (int i = 0; i < COUNTS[tileDice(at, BIT_COUNT, 4)]; ++i) {
            const int purpose = FIRST_BIT + 3 * i;
            const Vec2 off{stray(purpose + 1), stray(purpose + 2)};
            lay(pick(pieces.bits[std::size_t(terrain.soil(at))], at, purpose),
                places.convertToScreenCoord(at) +
                    Vec2{(off.x - off.y) * places.tile.width / 2, (off.x + off.y) * places.tile.height / 2});
        }
    }

    // A wall stands on the road that it closes.
    void road(Tile at) const
    {
        const int now = floor.at(at);
        const int id = isRoad(now) ? now : terrain.floor(at);
        const auto& kind = isPlainRoad(id) ? pieces.road : pieces.paved;
        if (const auto found = kind.find(getConnectedRoadByGird(id).value_or(FLOOR_NONE));
            found != kind.end()) {
            Piece piece = found->second;
            if (found->first > *getConnectedRoadByGird(TILED_ROAD_RIGHT) && tileDice(at, ROAD_TURN, 2) == 0)
                piece.mirror = -piece.mirror; // forks aside, a road turned by half is the same road
            lay(piece, places.convertToScreenCoord(at), floor.isOpened(at) ? pulse() : WHITE);
        }
    }
};

} // namespace

Ground::Ground(const TilePlaces& places, const MapFloor& floor)
    : Node("floor"), places_(places), floor_(floor), pieces_(std::make_unique<GroundPieces>())
{
    setSize(places.land());
    setPaints(true, places.land().height); // the sea goes on beyond the edge
}

Ground::~Ground() = default;

void Ground::paint(Canvas& canvas, const Transform& place, Colour) const
{
    canvas.quad(nullptr, {}, canvas.clip(), {}, SOIL_LOOKS[int(Soil::Turf)].colour);
    const TileWindow window(places_, place.inverse().bounds(canvas.clip()), REACH);
    const GroundPainter painter{canvas, place, places_, floor_, floor_.terrain(), *pieces_};
    painter.soils(window);
    window.forEach([&painter](Tile at) { painter.tile(at); });
    window.forEach([&painter](Tile at) { painter.road(at); });
}
