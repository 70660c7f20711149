#include "start/country_choice.hpp"

#include "data/config/heroes.hpp"
#include "data/config/lord.hpp"
#include "data/config/troops.hpp"
#include "data/texts.hpp"
#include "engine/io/files.hpp"
#include "game/open/city.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "kit/icons.hpp"
#include "kit/motion.hpp"
#include "kit/screen.hpp"
#include "net/msg/session.hpp"
#include "start/login_server.hpp"

namespace {

struct Country
{
    CountryId id;
    std::string_view name;
    std::string_view picture;
};
constexpr int COUNTRIES = 5;
const Country ALL[COUNTRIES] = {{CountryId(1), "IMG_CULTURE_NORTH"_key, "title/north"},
                                {CountryId(2), "IMG_CULTURE_WEST"_key, "title/west"},
                                {CountryId(3), "IMG_CULTURE_ARAB"_key, "title/desert"},
                                {CountryId(4), "IMG_CULTURE_ASIA"_key, "title/east"},
                                {CountryId(5), "IMG_CULTURE_USA"_key, "title/frontier"}};
constexpr int FEATURES = 3; // of a country, each with a soldier and a hero

// A table may have fewer columns than the game expects.
std::string field(const CountryRow& row, std::size_t number)
{
    return number <= row.ext.size() ? row.ext[number - 1] : "";
}

template<class List>
auto at(const List& list, int index)
{
    return std::size_t(index) < list.size() ? list[std::size_t(index)] : typename List::value_type();
}

std::string suggestion(const CountryRow& row)
{
    return tr("LABEL_AND_VALUE", tr("RACEVIEW_SUGGESTION"), field(row, 5));
}

class CultureView : public Screen
{
public:
    CultureView() : Screen("raceScene")
    {
        session().user.lord.isNewRole = true;
        loadTables();
        for (const Country& country : ALL) {
            const int number = int(country.id.number());
            setText(numbered("Text_name_", number), tr(country.name));
            setText(numbered("Text_c", number), suggestion(session().config[country.id]));
            onClick(numbered("c", number), [this, &country] { show(country); });
        }
        onClick("raceInfoBox", [this] { hideDetails(); });
        onClick("Button_closeInfo", [this] { hideDetails(); });
        onClick("enterGame", [this] { send(msg::selectCountryMsg(deviceForServers(), chosen_)); });

        on(MsgCode::AUTH_ENTRY_GAME, [](const Content& answer) {
            session().user.lord.countryId = CountryId(answer["value"].toInt());
            doSceneSwitch(enterCity, CityEntry::First);
        });
        on<ConnectionLost>([this](const ConnectionLost&) {
            session().game.close(); // or it is reported again and again
            showMessageDialog(tr("TID_LOGIN_HTTP_CONNECT_ERROR"), [](Choice) { backToLogin(); },
                              {.oneButton = true});
        });
    }

private:
    // All the others follow when the city loads.
    static void loadTables()
    {
        session().config.load(CountryRow::TABLE, resources(), texts().language());
        session().config.load(SoldierRow::TABLE, resources(), texts().language());
        session().config.load(HeroRow::TABLE, resources(), texts().language());
    }

    void show(const Country& country)
    {
        chosen_ = country.id;
        const Config& config = session().config;
        const CountryRow& row = config[country.id];
        const Node& name = the<Panel>(concat('c', country.id.number(), "/Panel_name"));
        Panel& mark = the<Panel>("mark");
        mark.setPosition(name.convertTo(*mark.parent(), name.bounds().centre()));
        mark.setVisible(true);

        setText("Text_TitleName", row.name);
        setPicture("Image_country", country.picture);
        setText("Text_suggestion", suggestion(row));
        setText("Text_special", concat(field(row, 2), field(row, 3)));
        for (int i = 0; i < FEATURES; ++i) {
            showFeature(numbered("Node_SoliderPos", i + 1), at(row.desc, i), config[at(row.specialTroop, i)]);
            showHero(numbered("Node_Heropos", i + 1), config[at(row.specialHero, i)]);
        }
        setShown("raceInfoBox", true);
        showLayer(the<Panel>("raceInfoBox"), the<Panel>("Panel_info"));
    }

    void showFeature(std::string_view place, const CountryFeature& feature, const SoldierRow& soldier)
    {
        const Form line(the<Panel>(place));
        line.setText("Text_Name", feature.title);
        line.setText("Text_desc", feature.text);
        line.setPicture("Image_SoliderIcon", soldierIcon(soldier));
    }

    void showHero(std::string_view place, const HeroRow& hero)
    {
        const Form card(the<Panel>(place));
        card.setText("Text_HeroName", hero.name);
        card.setText("Text_Desc", hero.descriptionForchoosen);
        card.setPicture("Image_icon", getServantHeadIcon(hero.id));
        card.the<Panel>("Image_bg").setLook(hero.quality == 4 ? "cell-orange" : "cell-purple");
    }

    void hideDetails() { setShown("raceInfoBox", false); }

    CountryId chosen_;
};

} // namespace

void showCountryChoice()
{
    showScene(GameState::GAME_STATE_LOADING, std::make_unique<CultureView>());
}
