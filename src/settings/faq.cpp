// Questions and answers, by topic.
#include "data/config_row.hpp"
#include "data/texts.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/help.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "settings/screens.hpp"

namespace settings {
namespace {

struct FaqRow
{
    static const Table<FaqRow> TABLE;

    int id = 0;
    int type = 0; // its topic
    std::string title;
    std::string text;

    void read(ConfigRow& in)
    {
        in("id", id)("type", type).text("title", title).text("text", text);
        title = withLineBreaks(title);
        text = withLineBreaks(text);
    }
};
const Table<FaqRow> FaqRow::TABLE("faq");

struct Topic
{
    std::string_view name;
    std::string_view icon;
};
constexpr Topic TOPICS[] = {
    {"FAQ_TYPE_DEVELOPMENT"_key, "icon/city"},  {"FAQ_TYPE_War"_key, "icon/army"},
    {"FAQ_TYPE_Fort"_key, "icon/flag"},         {"FAQ_TYPE_Alliance"_key, "icon/alliance"},
    {"FAQ_TYPE_Tutorial"_key, "icon/quest"},    {"FAQ_TYPE_Archaeology"_key, "icon/compass"},
    {"FAQ_TYPE_CERTIFICATION"_key, "icon/seal"}};
constexpr Topic OTHER_TOPIC{"HELPCENTER_TITLE_TIPS"_key, "icon/help"};
constexpr int REAL_NAMES = 7; // only in Chinese

enum ShowType
{
    TIPSVIEW_SHOW_TYPE_FAQ = 1,
    TIPSVIEW_SHOW_TYPE_TIPS = 2 // there is no table of these
};

class FAQView : public Screen
{
public:
    explicit FAQView(ShowType mode) : Screen("FAQView", {.popIn = "bg_frame"})
    {
        if (mode == TIPSVIEW_SHOW_TYPE_TIPS)
            setText("Text_title", tr("HELPCENTER_TITLE_TIPS"));
        else
            groupRows();
        setShown("Panel_none", groups_.empty());
        if (!groups_.empty())
            select(groups_.begin()->first);
    }

private:
    void groupRows()
    {
        for (const FaqRow& row : session().config.all<FaqRow>())
            if (row.type != REAL_NAMES || texts().language() == "hans")
                groups_[row.type].push_back(row);
        for (auto& [type, rows] : groups_)
            std::ranges::sort(rows, {}, &FaqRow::id);
    }

    void select(int type)
    {
        if (std::exchange(selected_, type) == type)
            return;
        the<TableView>("Panel_typeTable").show(int(groups_.size()), [this](Node& cell, int index) {
            showTopic(cell, std::next(groups_.begin(), index)->first);
        });
        auto& entries = the<ListView>("Panel_contentTable");
        showEach(entries, groups_.at(type), [](const Form& entry, const FaqRow& row) {
            entry.setText("Text_question", row.title);
            entry.setText("Text_answer", row.text);
        });
        entries.scrollToRow(0);
    }

    void showTopic(Node& node, int type)
    {
        const Topic& topic = type >= 1 && type <= std::ssize(TOPICS) ? TOPICS[type - 1] : OTHER_TOPIC;
        const Form cell(node);
        node.setName(numbered("Cell_FQAType", type));
        cell.setText("Text_typeName", tr(topic.name));
        cell.setPicture("Image_topic", topic.icon);
        cell.setShown("Image_onSel", type == selected_);
        cell.onClick("Button_choose", [this, type] { select(type); });
    }

    std::map<int, std::vector<FaqRow>> groups_; // by topic
    std::optional<int> selected_;
};

const GalleryEntry tips("Help: tips", [] { open<FAQView>(TIPSVIEW_SHOW_TYPE_TIPS); });

} // namespace

void openFAQView()
{
    if (session().config.all<FaqRow>().size() == 0)
        showTips(tr("HELPCENTER_COMING_SOON"));
    else
        open<FAQView>(TIPSVIEW_SHOW_TYPE_FAQ);
}

} // namespace settings
