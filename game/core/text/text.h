#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/core/text/languages.h"
#include "game/core/text/text_format.h"

namespace QM {

// Every text that players read, by its id, in the current language. Blocks of texts load on first use.
class Text {
public:
    enum class Platform { Unknown, iOS, Android };

    static constexpr const char* c_mainBlock = "TextBlock_Main";
    static constexpr const char* c_missing = "[MISSING!]";
    static constexpr const char* c_noString = "[NO STRING ID!]";
    static constexpr const char* c_missingBlock = "[MISSING BLOCK]!";

    static std::string Get(std::string_view strID) { return Get(c_mainBlock, strID); }
    static std::string Get(std::string_view blockID, std::string_view strID);
    static std::string GetIfNotNullOrEmpty(std::string_view strID) {
        return strID.empty() ? std::string() : Get(strID);
    }

    // The text as a format, "{0}" and the like filled in the current culture. Raises an error when it asks for more.
    template <class... Arguments>
    static std::string GetFormatted(std::string_view strID, const Arguments&... arguments) {
        return Format(Get(strID), arguments...);
    }
    template <class... Arguments>
    static std::string GetFormattedWithBlock(std::string_view blockID, std::string_view strID,
                                             const Arguments&... arguments) {
        return Format(Get(blockID, strID), arguments...);
    }

    // These never load a block.
    static bool ExistsAndHasValue(std::string_view strID) { return ExistsAndHasValue(c_mainBlock, strID); }
    static bool ExistsAndHasValue(std::string_view blockID, std::string_view strID);
    static std::optional<std::string> TryGetString(std::string_view strID);  // of the main block; an empty text, too
    static bool IsBlockRegistered(std::string_view blockID);

    // A block that the current language lacks stays unregistered.
    static void LoadAndRegisterBlock(const std::string& blockID);
    static void RegisterBlock(const std::string& blockID);
    static void UnregisterBlock(std::string_view blockID);
    static void UnregisterBlockAndUnload(const std::string& blockID);
    static void ReloadAllBlocks();  // after a change of language

    // "Spanish (Latin American)" and the like, as translators write it.
    static std::optional<Language> ParseLanguageName(std::string_view verboseLanguage);
};

}  // namespace QM
