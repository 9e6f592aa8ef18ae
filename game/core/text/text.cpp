/*
 * Finds texts by block and string ID. Blocks are registered under IDs without a language, while
 * their files carry it at the end, so the same ID works in each language. Get registers a block on
 * first use, and registering prepares its dictionary and, for the main block, joins the feature
 * files to it. After a change of language, ReloadAllBlocks replaces the registered blocks with
 * those of the new one.
 */
#include "game/core/text/text.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/content/content.h"
#include "game/core/services/module_log.h"
#include "game/core/text/text_block.h"
#include "game/core/text/unicode.h"

namespace QM {

namespace {

constexpr const char* c_platform = "Android";

// The blocks themselves belong to the registry of resources.
using TextBlocks = std::map<std::string, TextBlock*, std::less<>>;

// Ordered with std::less<>, so that a string_view can be looked up without building a string.
TextBlocks& Blocks() {
    return engine::ProcessState<TextBlocks>();
}

const TextBlock* Registered(std::string_view blockID) {
    const auto found = Blocks().find(blockID);
    return found == Blocks().end() ? nullptr : found->second;
}

// A feature's texts lie in files of their own, such as TextBlock_Chests_de_DE, and are found as if they lay in the main
// ones.
void JoinFilesBeside(TextBlock& mainBlock) {
    constexpr std::string_view c_folder = "resources/";
    const std::string language = "_" + Languages::GetCurrentLanguageID();
    for (const std::string& path : engine::Content::Paths(c_folder)) {
        // With de_DE current, "resources/TextBlock_Chests_de_DE" loses its first 10 characters and
        // passes both tests below.
        const std::string file = path.substr(c_folder.size());
        // The main file fits the same pattern and has to be left out, or the main block would be
        // joined with itself.
        const bool isBeside = file.starts_with("TextBlock_") && file != Text::c_mainBlock + language;
        if (!isBeside || !file.ends_with(language)) continue;
        XmlResources blocks;
        XmlResourceContainer::Load(file, blocks);
        blocks.IterateOver([&](const std::string&, XmlResource& resource) {
            auto* const block = dynamic_cast<TextBlock*>(&resource);
            if (!block) return;
            // Comes before Join, so that the block's dictionary is prepared when the main block
            // takes it in.
            block->TransferToDictionary(c_platform);
            mainBlock.Join(*block);
        });
    }
}

struct LanguageName {
    std::string_view name;
    Language language;
};
// The keys are written as ParseLanguageName leaves its input: lower case, without spaces, hyphens,
// underscores or brackets. A key in another form would never match. Plain "spanish" is es_ES here,
// whereas a Spanish device gets es_MX.
constexpr LanguageName c_languageNames[] = {
    {"english", Language::en_GB},
    {"englishgb", Language::en_GB},
    {"britishengligh", Language::en_GB},
    {"gbengligh", Language::en_GB},
    {"americanenglish", Language::en_US},
    {"englishus", Language::en_US},
    {"usenglish", Language::en_US},
    {"french", Language::fr_FR},
    {"canadianfrench", Language::fr_CA},
    {"frenchcanadian", Language::fr_CA},
    {"italian", Language::it_IT},
    {"german", Language::de_DE},
    {"spanish", Language::es_ES},
    {"europeanspanish", Language::es_ES},
    {"latinamericanspanish", Language::es_MX},
    {"spanishlatinamerican", Language::es_MX},
    {"latinamerican", Language::es_MX},
    {"mexicanspanish", Language::es_MX},
    {"mexican", Language::es_MX},
    {"portuguese", Language::pt_PT},
    {"portuguesespanish", Language::pt_PT},
    {"spanishportuguese", Language::pt_PT},
    {"brazilianportuguese", Language::pt_BR},
    {"portuguesebrazilian", Language::pt_BR},
    {"polish", Language::pl_PL},
    {"russian", Language::ru_RU},
    {"japanese", Language::ja_JP},
    {"chinese", Language::zh_CN},
    {"chinesesimp", Language::zh_CN},
    {"chinesesimplified", Language::zh_CN},
    {"simplifiedchinese", Language::zh_CN},
    {"chinesetrad", Language::zh_TW},
    {"chinesetraditional", Language::zh_TW},
    {"traditionalchinese", Language::zh_TW},
    {"korean", Language::ko_KR},
    {"turkish", Language::tr_TR},
};

}  // namespace

std::string Text::Get(std::string_view blockID, std::string_view strID) {
    if (!IsBlockRegistered(blockID)) {
        const std::string id(blockID);
        // A block may already be among the resources without being registered; then no file needs
        // loading.
        if (XmlResources::Instance().Get(id)) {
            RegisterBlock(id);
        } else {
            LoadAndRegisterBlock(id);
        }
    }
    const TextBlock* block = Registered(blockID);
    // Failures come back as visible marker texts, a different one for a missing block and for a
    // missing string. A failed load isn't remembered, so the next call tries again.
    return block ? block->GetString(strID).value_or(c_missing) : c_missingBlock;
}

// False for a block that isn't registered, even if its file has the text.
bool Text::ExistsAndHasValue(std::string_view blockID, std::string_view strID) {
    const TextBlock* block = Registered(blockID);
    return block && block->GetString(strID);
}

std::optional<std::string> Text::TryGetString(std::string_view strID) {
    const TextBlock* block = Registered(c_mainBlock);
    return block ? block->TryGetString(strID) : std::nullopt;
}

bool Text::IsBlockRegistered(std::string_view blockID) {
    return Registered(blockID) != nullptr;
}

void Text::LoadAndRegisterBlock(const std::string& blockID) {
    // "TextBlock_Main" in French is loaded as "TextBlock_Main_fr_FR" but registered as
    // "TextBlock_Main".
    if (XmlResourceContainer::Load(blockID + "_" + Languages::GetCurrentLanguageID())) RegisterBlock(blockID);
}

// The block has to be among the resources already. A missing one, or a resource of another type,
// is logged and skipped, while a second registration throws; Get avoids that by checking first.
void Text::RegisterBlock(const std::string& blockID) {
    auto* block = dynamic_cast<TextBlock*>(XmlResources::Instance().Get(blockID));
    if (!block) return ModuleLog::Get("QM.Text").Error("no text block \"" + blockID + "\" in its file");
    if (!Blocks().try_emplace(blockID, block).second) {
        throw engine::Error("the text block \"" + blockID + "\" is registered already");
    }
    block->TransferToDictionary(c_platform);
    if (blockID == c_mainBlock) JoinFilesBeside(*block);
}

// Drops only the pointer; the block stays among the resources. An unknown ID changes nothing.
void Text::UnregisterBlock(std::string_view blockID) {
    const auto found = Blocks().find(blockID);
    if (found != Blocks().end()) Blocks().erase(found);
}

void Text::UnregisterBlockAndUnload(const std::string& blockID) {
    // The pointer goes first, so Blocks() never holds one to a removed resource.
    UnregisterBlock(blockID);
    XmlResources::Instance().Remove(blockID);
}

void Text::ReloadAllBlocks() {
    // The IDs are copied because unregistering erases entries of the map, which would break a loop
    // over it.
    std::vector<std::string> ids;
    for (const auto& [id, block] : Blocks()) ids.push_back(id);
    for (const std::string& id : ids) {
        UnregisterBlockAndUnload(id);
        // A block that the new language lacks drops out here, and a later reload no longer
        // includes it. Get tries to load it again when it is next asked for.
        LoadAndRegisterBlock(id);
    }
}

std::optional<Language> Text::ParseLanguageName(std::string_view verboseLanguage) {
    std::string key;
    // "Spanish (Latin American)" becomes "spanishlatinamerican" and so es_MX. The whole key has to
    // match, not a part of it.
    std::ranges::copy_if(FoldCase(verboseLanguage), std::back_inserter(key),
                         [](char c) { return std::string_view("- _()").find(c) == std::string_view::npos; });
    const auto found = std::find_if(std::begin(c_languageNames), std::end(c_languageNames),
                                    [&](const LanguageName& entry) { return entry.name == key; });
    if (found == std::end(c_languageNames)) return std::nullopt;
    return found->language;
}

}  // namespace QM
