// The languages of this build, as flags. Another one begins a new session, which loads all texts anew.
#include "data/config/notices.hpp"
#include "data/profile.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "game/open/start.hpp"
#include "kit/screen.hpp"
#include "settings/screens.hpp"

namespace settings {
namespace {

class LanguageView : public Screen
{
public:
    LanguageView() : Screen("LanguageLayer", {.popIn = "bg"})
    {
        for (const LanguageRow& row : session().config.all<LanguageRow>())
            if (std::ranges::count(session().device.profile.languages, row.id) > 0)
                languages_.push_back(row);
        std::ranges::sort(languages_, {}, &LanguageRow::sort);
        show();
        onClick("button_OK", [this] { apply(); });
    }

private:
    void show()
    {
        the<TableView>("tableLayout").show(int(languages_.size()), [this](Node& node, int index) {
            const LanguageRow& language = languages_[std::size_t(index)];
            const Form cell(node);
            node.setName("Cell_" + language.id);
            cell.setPicture("image_flag", "icon/language-" + language.id);
            cell.setText("language_text", language.name);
            cell.setShown("image_select", language.id == chosen_);
            cell.onClick("Button_choose", [this, code = language.id] { choose(code); });
        });
        setShown("Text_restart", chosen_ != texts().language());
    }

    void choose(std::string code)
    {
        chosen_ = std::move(code);
        show();
    }

    void apply()
    {
        if (chosen_ == texts().language())
            return close();
        session().device.settings.set(keys::selectedLanguage, true);
        session().device.settings.set(keys::curLanguage, chosen_);
        backToLogin();
    }

    std::vector<LanguageRow> languages_;
    std::string chosen_ = texts().language();
};

} // namespace

void openLanguageView()
{
    open<LanguageView>();
}

} // namespace settings
