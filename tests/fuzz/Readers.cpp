/*
 * Feeds arbitrary bytes to the program's parsers, one adapter function for each kind of data, and
 * lists the adapters by name. Callers look a reader up in DataReaders() and hand it a block of
 * bytes. The results are dropped, because a run fails by crashing, hanging or aborting, while a
 * std::exception counts as a refusal and is caught by the callers. Some adapters go further than
 * parsing and write the data back, or use them to fill settings.
 */
#include "fuzz/Readers.h"

#include <unistd.h>

#include <filesystem>
#include <sstream>

#include "dormant/Base64.h"
#include "dormant/DeepLinkParser.h"
#include "engine/core/Json.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"
#include "engine/render/Art.h"
#include "services/device/ServerResponses.h"
#include "services/experiments/AbTestManifest.h"
#include "utils/CSVReader.h"
#include "utils/ExtendedVersion.h"

namespace {

// Parses, writes and parses again, so that the writer and its output are exercised too. The second
// result isn't compared with the first.
void ReadJson(std::string_view data) {
    std::string error;
    const Json json = ParseJson(data, &error);
    if (!json.is_null()) ParseJson(WriteJson(json), &error);
}

// Each key that could be read must still be there after saving and reading again.
void ReadPreferences(std::string_view data) {
    // The process id keeps fuzzers that run side by side out of each other's files.
    static const std::string folder = "/tmp/kestrev-fuzz-" + std::to_string(getpid()),
                             file = folder + "/player.json";
    Files::SetUserFolder(folder);
    Files::WriteAtomically(file, data);
    Preferences::Open(file);
    const std::vector<std::string> keys = Preferences::Keys();
    // Set after the keys were listed, so the check below covers just what came from the data.
    Preferences::SetInt("another", 1);
    Preferences::Save();
    Preferences::Open(file);
    for (const std::string& key : keys)
        if (!Preferences::Has(key)) std::abort();
    // Leaves the file before its folder is deleted, so that the next input starts afresh. An abort
    // above skips this and keeps the failing file on disk.
    Preferences::Open("");
    std::filesystem::remove_all(folder);
}

void ReadBase64(std::string_view data) {
    std::istringstream stream{std::string(data)};
    Base64Reader reader(stream);
    while (reader.ReadByte() >= 0) continue;
}

// One field of each kind, so that filling it from a manifest tries the conversion to each of them.
struct FieldSettings {
    int number = 1;
    float share = 0.5f;
    bool isOn = true;
    std::string name = "name";
    std::vector<int> list = {1};
    Dictionary<std::string, float> table;
    RECORD(FieldSettings, number, share, isOn, name, list, table)
};

void ReadManifest(std::string_view data) {
    const auto model = AbTestManifestModel::Parse(data);
    if (!model) return;
    AbTestManifest manifest;
    manifest.RemoteConfigData = model->Data;
    const std::string group = model->GetRandomGroup(Random());
    if (!group.empty()) manifest.AbTestData = model->Groups.at(group);
    // These settings outlive the call. Without the reset, values from an earlier input would still
    // be there and a failure might not repeat.
    AbTestData<FieldSettings>() = {};
    manifest.PopulateTestsData();
}

void ReadStorePage(std::string_view data) {
    if (auto version = ServerResponses::StoreVersion(data)) ExtendedVersion(*version).ToString();
}

void ReadLink(std::string_view data) {
    DeepLinkParser::GetSplittedPath(data);
    DeepLinkParser::GetAllParameters(data);
    DeepLinkParser::GetParameterValue(data, "id");
}

}  // namespace

const std::map<std::string, DataReader, std::less<>>& DataReaders() {
    // Built on the first call and kept until the program ends, so the returned reference stays
    // valid. The lambdas capture nothing, which lets them convert to the plain function pointer
    // DataReader.
    static const std::map<std::string, DataReader, std::less<>> readers{
        {"json", ReadJson},
        {"preferences", ReadPreferences},
        {"svg", [](std::string_view data) { Art::FromSvg(data, "fuzz.svg")->ToSvg(); }},
        {"csv", [](std::string_view data) { CSVReader::SplitCsvGrid(data); }},
        {"base64", ReadBase64},
        {"version", [](std::string_view data) { ExtendedVersion(data).ToString(); }},
        {"link", ReadLink},
        {"manifest", ReadManifest},
        {"country", [](std::string_view data) { ServerResponses::CountryCode(data); }},
        {"store", ReadStorePage},
        {"time", [](std::string_view data) { ServerResponses::ServerTime(data); }},
    };
    return readers;
}
