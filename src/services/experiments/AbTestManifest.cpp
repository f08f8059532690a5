/*
 * Reads the manifest of the A/B tests, draws a group from it and writes its values into the
 * registered settings objects. Parse rejects a manifest of the wrong form as a whole, while Fill
 * undoes the changes to a single object if one of its values is invalid.
 */
#include "services/experiments/AbTestManifest.h"

#include <algorithm>

#include "engine/core/Log.h"

std::vector<AbTestObject>& AbTestObjects() {
    // Settings types register while the program's static objects are being initialized, in no
    // fixed order across source files. Creating the vector at the first call makes sure that it
    // exists by then, and it is never destroyed.
    static auto* objects = new std::vector<AbTestObject>;
    return *objects;
}

// --------------------------------------------------------------------------------------------------- reading

// Finds a member, ignoring case; null if there is none.
static const Json& Member(const Json& object, std::string_view name) {
    // A shared null makes it possible to return a reference and to chain lookups: without
    // "config", its "Version" and "Data" are null too.
    static const Json NONE;
    if (object.is_object())
        for (const auto& [key, value] : object.items())
            if (EqualsIgnoringCase(key, name)) return value;
    return NONE;
}

std::optional<AbTestManifestModel> AbTestManifestModel::Parse(std::string_view text) {
    std::string error;
    const Json json = ParseJson(text, &error);
    const Json &config = Member(json, "config"), &test = Member(json, "ab_test");
    AbTestManifestModel model;
    if (const Json& version = Member(config, "Version"); version.is_string()) model.Version = version;
    model.Data = Member(config, "Data");
    model.Groups = Member(test, "data");
    const Json& percent = Member(test, "percent");

    const auto isObject = [](const Json& one) { return one.is_null() || one.is_object(); };
    // Parts may be missing, but the manifest itself must be an object.
    if (!json.is_object() || !isObject(config) || !isObject(test) || !isObject(model.Data) ||
        !isObject(model.Groups) || !(percent.is_null() || percent.is_number_integer())) {
        Log::Warning(
            "can't read the manifest of the A/B tests: {}",
            error.empty() ? "config, ab_test and data must be objects, and percent a whole number" : error);
        return std::nullopt;
    }
    // Clamped before the conversion to int, so 5000000000 becomes 100 rather than wrapping around.
    if (!percent.is_null())
        model.Percent = int(std::clamp(percent.get<std::int64_t>(), std::int64_t(0), std::int64_t(100)));
    return model;
}

std::string AbTestManifestModel::GetRandomGroup(RandomSource& random) const {
    if (Groups.empty() || random.Integer(0, 100) >= Percent) return "";
    std::vector<std::pair<int, std::string>> shares;
    for (const auto& [name, group] : Groups.items()) {
        const Json share = group.is_object() ? group.value("distributionPercent", Json()) : Json();
        const std::int64_t percent = share.is_number_integer() ? share.get<std::int64_t>() : 0;
        if (percent > 0 && percent <= 100) shares.emplace_back(int(percent), name);
    }
    // Groups with equal shares keep their order in the manifest.
    std::ranges::stable_sort(shares, {}, &std::pair<int, std::string>::first);
    // With shares of 20 and 30, a draw of 10 picks the first group and 45 the second (45 - 20 =
    // 25, 25 - 30 < 0). A draw of 70 leaves 20 and picks none.
    int chance = random.Integer(0, 100);
    for (const auto& [share, name] : shares)
        if ((chance -= share) < 0) return name;
    return "";
}

// -------------------------------------------------------------------------------------------------- applying

static void Fill(const AbTestObject& settings, const Json& values) {
    if (!values.is_object()) return;
    const ClassInfo& type = settings.type();
    // Taken before the first write: fields are filled one by one, so a complaint can come after
    // others have already changed.
    const Json before = type.Write(settings.object);
    Reader reader("the A/B test's values for " + type.name);
    for (const FieldInfo& field : type.fields) {
        const Json& value = Member(values, field.name);
        if (value.is_null()) continue;
        Reader::PathScope inside(reader, field.name);
        field.type->read(static_cast<char*>(settings.object) + field.offset, value, reader);
    }
    if (!reader.Complaints()) return;
    Log::Warning("{} keeps its previous settings", type.name);
    Reader again("the previous values of " + type.name);
    type.Read(settings.object, before, again);
}

void AbTestManifest::PopulateTestsData() const {
    // The group's values come second and so replace those for all players. If the group's values
    // for an object are invalid, it falls back to the values for all players, since the second
    // Fill starts from them.
    for (const AbTestObject& settings : AbTestObjects()) {
        Fill(settings, RemoteConfigData);
        Fill(settings, AbTestData);
    }
}
