/*
 * Checks the content's texts and returns a list of faults, one message each. CheckTexts gathers
 * the names of the text blocks first, then sends each block through CheckTextBlock, which compares
 * its languages and adds its ids to one shared map. The JSON files are searched for ids last,
 * because an id counts as missing unless that map already holds it.
 */
#include "game/ui/skin/text_check.h"

#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "engine/content/asset_bundle.h"
#include "engine/content/text_asset.h"
#include "game/core/text/localisation_settings.h"

namespace {

using TextIds = std::set<std::string>;

// What stands between each `before` and the next quotation mark.
TextIds QuotedAfter(std::string_view text, std::string_view before) {
    TextIds found;
    // The search resumes at the start of the text just taken: ID="A" ID="B" gives A, then B.
    // Without a closing mark, the rest of the text is taken.
    for (std::size_t at = text.find(before); at != text.npos; at = text.find(before, at)) {
        at += before.size();
        found.emplace(text.substr(at, text.find('"', at) - at));
    }
    return found;
}

// Adds the block's ids to `known`, each with its block.
void CheckTextBlock(const std::string& block, std::map<std::string, std::string>& known,
                    std::vector<std::string>& faults) {
    std::map<std::string, TextIds> byFile;
    TextIds all;
    for (const QM::Language language : QM::LocalisationSettings::Instance().SupportedLanguages) {
        const std::string path = block + "_" + QM::Languages::GetLanguageID(language);
        const auto* const file = dynamic_cast<engine::TextAsset*>(engine::Content::Load(path));
        // A missing file counts as an empty one, so it lacks each id that another language has.
        const TextIds& ids = byFile[path] = QuotedAfter(file ? file->text : "", " ID=\"");
        all.insert(ids.begin(), ids.end());
    }
    for (const auto& [path, ids] : byFile) {
        for (const std::string& id : all) {
            if (!ids.contains(id)) faults.push_back("content/" + path + ".xml: no text \"" + id + "\"");
        }
    }
    for (const std::string& id : all) {
        // An id keeps the block that brought it first. Blocks come sorted from a set, so an id in
        // TextBlock_A and TextBlock_B is reported for B, naming A.
        const auto [other, isNew] = known.try_emplace(id, block);
        if (isNew) continue;
        faults.push_back("content/" + block + "_*.xml: the text \"" + id + "\" stands in " + other->second + ", too");
    }
}

void CheckNamedTexts(const std::string& path, const std::map<std::string, std::string>& known,
                     std::vector<std::string>& faults) {
    const std::string file = engine::ContentInventory::FileName(path);
    if (!file.ends_with(".json")) return;
    std::ostringstream text;
    text << std::ifstream(engine::Content::Folder() / file).rdbuf();
    for (const std::string& rest : QuotedAfter(text.view(), "\"STR_")) {
        // Not a whole id but a beginning or a pattern, such as STR_RANK_ or STR_{0}_NAME, so no
        // text has to match it.
        const bool isPattern = rest.empty() || rest.ends_with('_') || rest.find('{') != rest.npos;
        if (isPattern || known.contains("STR_" + rest)) continue;
        faults.push_back("content/" + file + ": no text \"STR_" + rest + "\"");
    }
}

}  // namespace

std::vector<std::string> CheckTexts() {
    const std::vector<std::string> paths = engine::Content::Paths("");
    std::set<std::string> blocks;
    for (const std::string& path : paths) {
        if (!path.starts_with("resources/TextBlock_")) continue;
        // The languages of one block give the same name, which the set keeps once.
        if (const auto block = QM::Languages::GetStringWithoutLanguageExtension(path)) blocks.insert(*block);
    }
    std::vector<std::string> faults;
    std::map<std::string, std::string> known;
    for (const std::string& block : blocks) CheckTextBlock(block, known, faults);
    for (const std::string& path : paths) CheckNamedTexts(path, known, faults);
    return faults;
}
