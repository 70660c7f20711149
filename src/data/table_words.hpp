// What the tables say in another language. Its file, such as res/text/de/tables.txt, has one line for each
// English text of a table:
//
//     Town centre = Rathaus
//     Speed-up: %d min = Beschleuniger: %d min
//     Lasts %d days = Hält %d {Tag|Tage}
//
// Numbers stand there as %d, so that "5 min" and "15 min" are one line, and are written as the language does.
// Text in <angle brackets> is markup and stays.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

class SearchPath;

class TableWords
{
public:
    TableWords(std::string language, std::string file);
    [[nodiscard]] static std::shared_ptr<const TableWords> load(std::string_view language,
                                                                const SearchPath& files);
    // The lines are views into the file.
    TableWords(const TableWords&) = delete;
    TableWords& operator=(const TableWords&) = delete;

    [[nodiscard]] const std::string& language() const { return language_; }
    [[nodiscard]] bool english() const { return language_ == "en"; }
    // The English text itself where there is no line for it. With a separator, each of its pieces has a line.
    [[nodiscard]] std::string translate(std::string_view text, char separator = 0) const;

private:
    void appendPiece(std::string& out, std::string_view english) const;

    std::string language_;
    std::string file_;
    std::unordered_map<std::string_view, std::string_view> lines_;
};
