#include "server/play/feature.h"

#include <stdexcept>

namespace server {

const Rule* FindRule(std::string_view key) {
    for (const Feature& feature : Features()) {
        for (const Rule& rule : feature.rules) {
            if (rule.key == key) return &rule;
        }
    }
    return nullptr;
}

GameData LoadGameData(const std::filesystem::path& contentFolder) {
    DataFiles files;
    const auto read = [&](std::string_view name) { files.emplace(name, ReadDataFile(contentFolder, name)); };
    read("definitions");
    read("properties");
    for (const Feature& feature : Features()) {
        if (!feature.dataFile.empty()) read(feature.dataFile);
    }
    return CheckedGameData(std::move(files));
}

GameData CheckedGameData(DataFiles files) {
    GameData data(std::move(files));
    std::vector<std::string> faults;
    const auto file = [&](std::string_view name) {
        return DataCheck(data.File(name), "content/" + DataFilePath(name) + ": /data", faults);
    };
    data.CheckProperties(file("properties"));
    if (faults.empty()) data.CheckDefinitions(file("definitions"));
    if (faults.empty()) {  // the features' checks rely on those two
        for (const Feature& feature : Features()) {
            if (feature.checkData) feature.checkData(file(feature.dataFile), data);
        }
    }
    if (faults.empty()) return data;
    std::string lines;
    for (const std::string& fault : faults) lines += (lines.empty() ? "" : "\n") + fault;
    throw std::runtime_error(lines);
}

}  // namespace server
