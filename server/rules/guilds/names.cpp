#include "server/rules/guilds/names.h"

#include <algorithm>
#include <charconv>

#include "engine/text/letters.h"
#include "engine/text/utf8.h"
#include "server/rules/accounts.h"

namespace server {
namespace {

// Whole ones only: the harmless word that contains a bad one is none.
bool HasRefusedWord(const GameData& data, std::string_view text) {
    std::vector<std::string> words(1);
    for (const char32_t character : engine::CharactersOf(engine::WithoutCase(text))) {
        if (engine::IsLetterOrDigit(character)) {
            engine::AppendCharacter(words.back(), character);
        } else {
            words.emplace_back();
        }
    }
    return std::ranges::any_of(data.File("guilds")["refusedWords"].Items(),
                               [&](const Json& word) { return std::ranges::count(words, word.AsString()) > 0; });
}

}  // namespace

std::string NameKey(std::string_view name) {
    return engine::WithoutCase(name);
}

bool IsGuildName(const GameData& data, std::string_view name) {
    const std::u32string characters = engine::CharactersOf(name);
    if (characters.size() < 3 || characters.size() > 20) return false;
    bool afterSpace = true;
    for (const char32_t character : characters) {
        const bool isSpace = character == U' ';
        if (isSpace ? afterSpace : !engine::IsLetterOrDigit(character)) return false;
        afterSpace = isSpace;
    }
    return !afterSpace && !HasRefusedWord(data, name);
}

bool IsGuildDescription(const GameData& data, std::string_view description) {
    const std::u32string characters = engine::CharactersOf(description);
    const auto isRefused = [](char32_t character) {
        return character != U'\n' && engine::IsControlCharacter(character);
    };
    return characters.size() <= 200 && std::ranges::none_of(characters, isRefused) &&
           !HasRefusedWord(data, description);
}

bool IsGuildEmblem(std::string_view code, std::string_view emblemBefore) {
    constexpr std::string_view kVersion = "V1:";
    constexpr size_t kFields = 6, kHues = 3;  // shield, pattern, sigil, two hues, effect
    constexpr int kMostHue = 31;
    if (code.size() != kVersion.size() + 2 * kFields || !code.starts_with(kVersion)) return false;
    for (size_t field = 0; field < kFields; ++field) {
        const char* const digits = code.data() + kVersion.size() + 2 * field;
        int value = 0;
        if (std::from_chars(digits, digits + 2, value, 16).ptr != digits + 2 || value < 0) return false;
        if ((field == kHues || field == kHues + 1) && value > kMostHue) return false;
    }
    const std::string_view effect = code.substr(code.size() - 2);
    return effect == "00" || (emblemBefore.size() == code.size() && emblemBefore.ends_with(effect));
}

}  // namespace server
