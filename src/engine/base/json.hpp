// JSON as it comes from servers and files, read leniently in this one place: a number may come as a text, a
// field may be missing or null, a text may be cut within a character. Json is a light view that keeps its
// document alive; copying it is cheap.
#pragma once

#include "engine/base/id.hpp"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class Json
{
public:
    Json() = default; // absent

    // Nothing where the text is no JSON; `problem` then says what and where.
    [[nodiscard]] static std::optional<Json> parse(std::string_view text, std::string* problem = nullptr);

    [[nodiscard]] bool exists() const { return value_ != nullptr; } // present and not null
    [[nodiscard]] bool isObject() const;
    [[nodiscard]] bool isArray() const;
    [[nodiscard]] bool isText() const;
    [[nodiscard]] bool isNumber() const;
    [[nodiscard]] bool isBool() const;

    // A member, or absent. Some servers write a table with the keys "1", "2", … as an array, and others an
    // array as such a table; so each reads as the other.
    [[nodiscard]] Json operator[](std::string_view key) const;
    // The same, looking from `place` on, which then moves behind it: who reads the members of many objects in
    // their order finds each at once.
    [[nodiscard]] Json next(std::string_view key, std::size_t& place) const;
    [[nodiscard]] bool has(std::string_view key) const { return (*this)[key].exists(); }
    // An element, or absent.
    [[nodiscard]] Json at(std::size_t index) const;
    [[nodiscard]] std::size_t size() const;
    [[nodiscard]] std::vector<std::pair<std::string, Json>> members() const; // all that exist

    // A value that can't be read as asked gives the fall-back.
    [[nodiscard]] std::int64_t toInt(std::int64_t otherwise = 0) const;
    [[nodiscard]] double toNumber(double otherwise = 0) const;
    [[nodiscard]] bool toBool(bool otherwise = false) const;
    [[nodiscard]] std::string toText(std::string_view otherwise = "") const; // numbers too
    [[nodiscard]] std::string_view textView() const;                         // only where it is a text
    [[nodiscard]] std::string dump() const;

    class Iterator
    {
    public:
        Iterator(const Json& list, std::size_t index) : list_(&list), index_(index) {}
        [[nodiscard]] Json operator*() const { return list_->at(index_); }
        Iterator& operator++()
        {
            ++index_;
            return *this;
        }
        [[nodiscard]] bool operator!=(const Iterator& o) const { return index_ != o.index_; }

    private:
        const Json* list_;
        std::size_t index_;
    };
    [[nodiscard]] Iterator begin() const { return {*this, 0}; }
    [[nodiscard]] Iterator end() const { return {*this, size()}; }

private:
    friend class JsonWriter;
    Json(std::shared_ptr<const void> document, const void* value)
        : document_(std::move(document)), value_(value)
    {}
    std::shared_ptr<const void> document_;
    const void* value_ = nullptr;
};

// Writes JSON text in one go: JsonWriter().member("id", 3).member("name", name).text().
// Values: numbers, ids, texts, booleans, Json, other writers, and vectors of all these.
class JsonWriter
{
public:
    template<class Value>
    JsonWriter& member(std::string_view key, const Value& value) &
    {
        beginMember(key);
        put(value);
        return *this;
    }
    template<class Value>
    JsonWriter&& member(std::string_view key, const Value& value) &&
    {
        return std::move(member(key, value));
    }
    // An absent value leaves the member out.
    template<class Value>
    JsonWriter& member(std::string_view key, const std::optional<Value>& value) &
    {
        return value ? member(key, *value) : *this;
    }
    [[nodiscard]] std::string text() const { return '{' + members_ + '}'; }

private:
    void beginMember(std::string_view key);
    void put(std::string_view value);
    void put(const char* value) { put(std::string_view(value)); }
    void put(const std::string& value) { put(std::string_view(value)); }
    void put(bool value);
    void put(double value);
    void put(std::int64_t value);
    void put(const Json& value);
    void put(const JsonWriter& value) { members_ += value.text(); }
    template<class Thing>
    void put(Id<Thing> id)
    {
        put(id.number());
    }
    template<class Number>
    requires std::is_arithmetic_v<Number>
    void put(Number value)
    {
        if constexpr (std::is_floating_point_v<Number>)
            put(double(value));
        else
            put(std::int64_t(value));
    }
    template<class Value>
    void put(const std::vector<Value>& list)
    {
        members_ += '[';
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (i > 0)
                members_ += ',';
            put(list[i]);
        }
        members_ += ']';
    }

    std::string members_;
};
