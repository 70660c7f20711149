// The leader changes the alliance's names here, and he and his deputies its notice.
#pragma once

#include "kit/screen.hpp"
#include "rules/alliance.hpp"

namespace alliance {

class AllianceManage : public Screen
{
public:
    AllianceManage();

private:
    struct Section;
    static const Section SECTIONS[3];

    void bindName(const Section& section);
    void bindNotice();
    void showRecord();
    void showSections();
    void openSection(const Section* section);
    void editNotice(bool edits);
    void rename(AllianceText which, const std::string& name);
    void change(AllianceText which, const std::string& text);

    const Section* open_ = nullptr;
};

} // namespace alliance
