/*
 * Keeps the settings in memory as text, with the database as their copy on disk. The constructor
 * loads and unseals the rows, get() looks only in values_, put() changes them there and notes the
 * key in changed_, and flush() writes the noted ones in one transaction, sealing the secrets.
 * Server and account are part of a key, so choosing another changes which entries are found and
 * loads nothing.
 */
#include "data/settings.hpp"

#include "data/settings_keys.hpp"
#include "engine/base/find.hpp"
#include "engine/base/log.hpp"

namespace {

void report(std::string_view consequence, const std::string& what, std::string* problem)
{
    if (what.empty())
        return;
    logWarning(consequence, ": ", what);
    // Secrets are opened before the database; if both have something to tell, the later message
    // stays here and the log has both.
    if (problem)
        *problem = what;
}

SecretBox openSecrets(const std::filesystem::path& folder, std::string* problem)
{
    std::string what;
    SecretBox secrets(folder / "settings.key", &what);
    report("Passwords will be asked for again", what, problem);
    return secrets;
}

std::unique_ptr<Database> openDatabase(const std::filesystem::path& folder, std::string* problem)
{
    std::string what;
    auto database = Database::openOrBeginAnew(folder / "settings.db", &what);
    report("The settings begin anew", what, problem);
    return database ? std::move(database) : Database::open(":memory:");
}

} // namespace

Settings::Settings(const std::filesystem::path& folder, std::string* problem)
    : secrets_(openSecrets(folder, problem)), db_(openDatabase(folder, problem))
{
    db_->run("PRAGMA secure_delete = ON"); // what was a secret leaves no trace in the file
    db_->run("CREATE TABLE IF NOT EXISTS setting (key TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID");
    for (const DbRow& row : db_->query("SELECT key, value FROM setting")) {
        const std::string_view value = row.text(1);
        if (!SecretBox::isSealed(value))
            values_.emplace(row.text(0), value);
        else if (auto secret = secrets_.unseal(value)) // without its key it is lost, and asked for again
            values_.emplace(row.text(0), std::move(*secret));
    }
    protectOldSecrets();
}

Settings::~Settings()
{
    flush();
}

void Settings::useLoginServer(std::string_view name)
{
    // With server s1 the key musicoff becomes "s1 musicoff"; without a name nothing is put before
    // it.
    loginServer_ = name.empty() ? "" : concat(name, ' ');
}

Json Settings::getJson(const Setting<std::string_view>& setting, const SettingIndex& index) const
{
    return Json::parse(get(setting, index)).value_or(Json());
}

// The first versions kept passwords as they were typed.
void Settings::protectOldSecrets()
{
    if (db_->integer("PRAGMA user_version") > 0)
        return;
    // Marking them as secret is enough: flush() seals them and replaces the plain rows.
    for (const keys::Text& setting : {keys::userPassword, keys::userHistoryAccounts, keys::payOrderList})
        for (auto old = values_.lower_bound(setting.key); old != values_.end(); ++old)
            if (old->first.starts_with(setting.key))
                changed_.emplace(old->first, true);
    flush();
    // If the save failed, changed_ isn't empty and the version stays 0, so the next start tries
    // again.
    if (changed_.empty())
        db_->run("PRAGMA user_version = 1");
}

std::string Settings::fullKey(std::string_view key, SettingOf of, const SettingIndex& index) const
{
    if (of == SettingOf::Device)
        return concat(key, index.text());
    if (of == SettingOf::LoginServer)
        return concat(loginServer_, key, index.text());
    // userSID and userAccount come through this method too, so neither may be of
    // SettingOf::Account, or the calls would never end.
    return concat(loginServer_, key, get(keys::userSID), get(keys::userAccount), index.text());
}

const std::string* Settings::find(std::string_view key, SettingOf of, const SettingIndex& index) const
{
    return findIn(values_, fullKey(key, of, index));
}

void Settings::put(std::string_view key, SettingOf of, const SettingIndex& index, std::string value,
                   bool secret)
{
    const auto [kept, isNew] = values_.try_emplace(fullKey(key, of, index));
    // A new entry is noted even if its value is empty; one that stays the same costs no write.
    if (!isNew && kept->second == value)
        return;
    kept->second = std::move(value);
    // If the key is already noted, its first mark as secret or not stays.
    changed_.emplace(kept->first, secret);
}

void Settings::flush()
{
    if (changed_.empty())
        return;
    DbTransaction save(*db_);
    for (const auto& [key, secret] : changed_) {
        const std::string& value = values_[key];
        db_->run("INSERT OR REPLACE INTO setting VALUES (?, ?)", key, secret ? secrets_.seal(value) : value);
    }
    // After a failure the keys stay noted, and the next flush() tries them again.
    if (save.commit())
        changed_.clear();
    else
        logWarning("The settings can't be saved: ", db_->problem());
}
