// A list whose column heads sort it: first the largest on top, then the smallest.
#pragma once

#include "kit/form.hpp"

#include <algorithm>

namespace alliance {

enum SortType : int
{
    SORT_NONE = 0,
    SORT_LEVEL = 11,
    SORT_POWER = 12,
    SORT_CONTRIBUTION = 13,
    SORT_TIMES = 14,
    SORT_LANDNUM = 15
};

// The last sort, which all pages of a screen share.
struct Sorting
{
    SortType type = SORT_NONE;
    bool descends = true;
};

template<class Row>
class SortedTable
{
public:
    struct Column
    {
        std::string_view head; // an allianceSortHead
        SortType type;
        std::int64_t (*key)(const Row&);
    };
    using Fill = std::function<void(const Form& row, const Row&)>;

    SortedTable(const Form& page, std::string_view table, Sorting& sorting, std::vector<Column> columns,
                Fill fill)
        : page_(page), table_(page.the<TableView>(table)), sorting_(sorting), columns_(std::move(columns)),
          fill_(std::move(fill))
    {
        for (const Column& column : columns_)
            Form(page.the(column.head)).widget("Button_sort").onClick([this, &column] { sortBy(column); });
    }
    SortedTable(const SortedTable&) = delete;
    SortedTable& operator=(const SortedTable&) = delete;

    // In the order given. Unless that ends a sort, the list stays scrolled as it is.
    void show(std::vector<Row> rows)
    {
        rows_ = std::move(rows);
        refill(nullptr);
    }
    [[nodiscard]] const std::vector<Row>& rows() const { return rows_; }
    void scrollTo(int index) { table_.scrollToCell(index, Seconds(0.25)); }

private:
    void sortBy(const Column& column)
    {
        sorting_ = {column.type, sorting_.type != column.type || !sorting_.descends};
        std::ranges::stable_sort(rows_, [&](const Row& a, const Row& b) {
            return sorting_.descends ? column.key(a) > column.key(b) : column.key(a) < column.key(b);
        });
        refill(&column);
    }

    void refill(const Column* sorted)
    {
        showEach(table_, rows_, fill_);
        if (std::exchange(sorted_, sorted) || sorted)
            table_.scrollToStart();
        for (const Column& column : columns_) {
            const Form head(page_.the(column.head));
            head.setShown("Image_order", &column == sorted);
            head.setPicture("Image_order", sorting_.descends ? "icon/down" : "icon/up");
        }
    }

    const Form page_;
    TableView& table_;
    Sorting& sorting_;
    const std::vector<Column> columns_;
    const Fill fill_;
    std::vector<Row> rows_;
    const Column* sorted_ = nullptr;
};

} // namespace alliance
