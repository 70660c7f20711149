// What the device remembers between runs: accounts, switches, marks, lists. Each setting is declared once,
// with its default, and read and written by that declaration:
//
//     inline constexpr Setting<bool> MUSIC{.key = "musicoff", .of = SettingOf::Account, .otherwise = true};
//     settings.set(MUSIC, false);
//     if (settings.get(MUSIC)) …
//
// Those that many share are in data/settings_keys.hpp; what one feature alone keeps it declares itself.
#pragma once

#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "engine/io/database.hpp"
#include "engine/io/secret_box.hpp"

#include <map>
#include <memory>
#include <type_traits>

enum class SettingOf
{
    Device,
    LoginServer, // accounts and all else that one login server has given, and no other may see
    Account      // of the last account on the last server that was chosen
};

template<class Value> // bool, std::int64_t or std::string_view
struct Setting
{
    std::string_view key;
    SettingOf of = SettingOf::Device;
    Value otherwise{};
    bool flush = false;  // to the disk at once
    bool secret = false; // never in the clear on the disk
};

// Tells marks of one kind apart, such as those of tasks by their ids.
class SettingIndex
{
public:
    SettingIndex() = default;
    SettingIndex(std::integral auto number) : text_(concat(number)) {}
    SettingIndex(std::string_view name) : text_(name) {}
    SettingIndex(const char* name) : text_(name) {}
    [[nodiscard]] const std::string& text() const { return text_; }

private:
    std::string text_;
};

class Settings
{
public:
    // The file lies in that folder, beside the key that protects secrets. A damaged one is set aside and a
    // new one begun; where none can be opened, the settings last as long as this run. `problem` tells either.
    Settings(const std::filesystem::path& folder, std::string* problem);
    ~Settings();
    Settings(const Settings&) = delete;
    Settings& operator=(const Settings&) = delete;

    // Whose accounts count from now on. The realm inside the game, whose address changes, has no name.
    void useLoginServer(std::string_view name);

    template<class Value>
    [[nodiscard]] auto get(const Setting<Value>& setting, const SettingIndex& index = {}) const
    {
        const std::string* kept = find(setting.key, setting.of, index);
        if constexpr (std::is_same_v<Value, std::string_view>)
            return kept ? *kept : std::string(setting.otherwise);
        else
            return kept ? Value(parseInt(*kept).value_or(setting.otherwise)) : setting.otherwise;
    }
    // A text that holds JSON; absent where it holds none.
    [[nodiscard]] Json getJson(const Setting<std::string_view>& setting,
                               const SettingIndex& index = {}) const;

    template<class Value>
    void set(const Setting<Value>& setting, const std::type_identity_t<Value>& value)
    {
        set(setting, {}, value);
    }
    template<class Value>
    void set(const Setting<Value>& setting, const SettingIndex& index,
             const std::type_identity_t<Value>& value)
    {
        if constexpr (std::is_same_v<Value, std::string_view>)
            put(setting.key, setting.of, index, std::string(value), setting.secret);
        else
            put(setting.key, setting.of, index, concat(std::int64_t(value)), setting.secret);
        if (setting.flush)
            flush();
    }

    // Writes all that has changed. The game calls this now and then, and before it may be ended.
    void flush();

private:
    [[nodiscard]] std::string fullKey(std::string_view key, SettingOf of, const SettingIndex& index) const;
    [[nodiscard]] const std::string* find(std::string_view key, SettingOf of,
                                          const SettingIndex& index) const;
    void put(std::string_view key, SettingOf of, const SettingIndex& index, std::string value, bool secret);
    void protectOldSecrets();

    std::string loginServer_; // what the keys of its settings begin with
    SecretBox secrets_;
    std::unique_ptr<Database> db_;
    std::map<std::string, std::string, std::less<>> values_;
    std::map<std::string, bool> changed_; // and whether they are secret
};
