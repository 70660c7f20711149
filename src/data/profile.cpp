/*
 * Lays a JSON file over the defaults of a BuildProfile. The reader is called once for each
 * setting, fills the field if the file gives it and notes the name either way; at the end the
 * noted names are held against those in the file. One problem is enough to refuse the whole
 * profile. The methods of BuildProfile itself only look at its addresses.
 */
#include "data/profile.hpp"

#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "engine/io/url.hpp"

#include <algorithm>

namespace {

class ProfileReader
{
public:
    explicit ProfileReader(const Json& json) : json_(json) {}

    // A missing value leaves the field as BuildProfile declares it. What is neither text nor a
    // switch is read as a whole number and cast.
    template<class Field>
    void operator()(std::string_view name, Field& field)
    {
        // Noted before the value is looked for, so that problem() knows the name. These are views:
        // the names must outlive the reader, as the literals in loadProfile do.
        known_.push_back(name);
        const Json value = json_[name];
        if (!value.exists())
            return;
        if constexpr (std::is_same_v<Field, std::string>)
            field = value.toText();
        else if constexpr (std::is_same_v<Field, bool>)
            field = value.toBool();
        else
            field = Field(value.toInt());
    }
    // One of a few words, which stand for 0, 1, 2 …
    template<class Choice>
    void choose(std::string_view name, Choice& choice, std::initializer_list<std::string_view> words)
    {
        known_.push_back(name);
        if (!json_.has(name))
            return;
        // The place in the list becomes the enum's value: "talvek" stands fifth, gives 4 and so
        // CHANNEL_TYPE_TALVEK. A new word must stand where its enumerator's number says.
        const auto word = std::find(words.begin(), words.end(), json_[name].textView());
        if (word == words.end())
            problem_ = concat(name, " can't be ", json_[name].dump());
        else
            choice = Choice(word - words.begin());
    }
    void operator()(std::string_view name, std::vector<std::string>& list)
    {
        known_.push_back(name);
        // A list in the file replaces the default instead of adding to it; [] leaves nothing over
        // and is refused below.
        if (json_.has(name))
            list.clear();
        for (const Json& value : json_[name])
            list.push_back(value.toText());
        if (list.empty())
            problem_ = concat(name, " is empty");
    }

    // A misspelt name would leave a default in force unnoticed.
    [[nodiscard]] std::string problem() const
    {
        // Ask only after the last read, as a name not yet asked for counts as unknown. realmKey is
        // never asked for, so a file that gives it is refused.
        for (const auto& [name, value] : json_.members())
            if (std::find(known_.begin(), known_.end(), name) == known_.end())
                return concat("there is no ", name);
        return problem_;
    }

private:
    Json json_;
    std::vector<std::string_view> known_;
    std::string problem_;
};

} // namespace

std::string BuildProfile::addressInTheClear() const
{
    for (const std::string& address : {http_ip, IAP_URL, WEXIN_IAP_URL, translateUrl}) {
        const auto url = parseUrl(address);
        // An empty address is no server and passes. One that can't be parsed is returned even with
        // plainAddresses.
        if (!address.empty() && (!url || !(keepsSecrets(*url) || plainAddresses)))
            return address;
    }
    return "";
}

std::string BuildProfile::getBOUNDID() const
{
    // The default downUrl gives zoxComQkDezeroZiveveVizuz; one without zox gives an empty id.
    const std::size_t begin = downUrl.find("zox");
    return begin == downUrl.npos ? "" : downUrl.substr(begin);
}

std::optional<BuildProfile> loadProfile(const SearchPath& files, std::string_view name, std::string* problem)
{
    const std::string file = concat("profile/", name, ".json");
    std::string what;
    const std::optional<std::string> text = files.read(file, &what);
    // Without text nothing is parsed, so the reason from reading stays in what.
    const std::optional<Json> json = text ? Json::parse(*text, &what) : std::nullopt;
    BuildProfile profile;
    if (json) {
        ProfileReader read(*json);
        read.choose("platform", profile.platform, {"desktop", "android", "ios"});
        read.choose("CHANNEL_MARK", profile.CHANNEL_MARK,
                    {"none", "quick", "morrin", "qc", "talvek", "zelk", "brennor", "zelk 1"});
        read("languages", profile.languages);
        read("APP_VER", profile.APP_VER);
        read("APPSTORE_VER", profile.APPSTORE_VER);
        read("SHARE_SDK_INTEGRATION", profile.SHARE_SDK_INTEGRATION);
        read("QGSDK_INTEGRATION", profile.QGSDK_INTEGRATION);
        read("VD_INIT_FIX_MARK", profile.VD_INIT_FIX_MARK);
        read("RESOURCE_PACKAGE_VERSION", profile.RESOURCE_PACKAGE_VERSION);
        read("IOS_QUITE_FUNC_CALL", profile.IOS_QUITE_FUNC_CALL);
        read("COMPLEX_PRODUCT_ID", profile.COMPLEX_PRODUCT_ID);
        read("IOS_CHINA_UNION_MARK", profile.IOS_CHINA_UNION_MARK);
        read("TPL_PAY_MARK", profile.TPL_PAY_MARK);
        read("IS_IOS_IN_REVIEW_STATE", profile.IS_IOS_IN_REVIEW_STATE);
        read("ANDROID_CHANNEL_IN_REVIEW_STATE", profile.ANDROID_CHANNEL_IN_REVIEW_STATE);
        read("development", profile.development);
        read("http_ip", profile.http_ip);
        read("plainAddresses", profile.plainAddresses);
        read("IAP_URL", profile.IAP_URL);
        read("WEXIN_IAP_URL", profile.WEXIN_IAP_URL);
        read("playerGroup", profile.playerGroup);
        read("serviceAccount", profile.serviceAccount);
        read("downUrl", profile.downUrl);
        read("translateUrl", profile.translateUrl);
        read("hotFixKey", profile.hotFixKey);
        read("updateKey", profile.updateKey);
        read("playerGroupNumber", profile.playerGroupNumber);
        read("customerServiceNumber", profile.customerServiceNumber);
        read("sharePictureUrl", profile.sharePictureUrl);
        what = read.problem();
        if (what.empty())
            return profile;
    }
    // Reached only after a failure; the caller's string stays untouched when the profile loads.
    if (problem)
        *problem = concat(file, ": ", what);
    return std::nullopt;
}
