/*
 * Keeps a fixed table of number and date styles and remembers which one is current. Find looks a
 * culture up by name and SetCurrent stores its address, which Current then follows. The table is
 * constant and lives as long as the program, so pointers and references into it stay valid.
 */
#include "game/core/text/culture.h"

#include "engine/base/process_state.h"

namespace QM {

namespace {

// Keeps a grouped number such as "1 000" from being broken across two lines.
constexpr std::string_view kNoBreakSpace = "\u00A0";

// D2 pads to two digits: 3 May 2024 is "05/03/2024" here but "5/3/2024" in "en-US", with the month
// first in both.
constexpr Culture kInvariant{"", "Invariant Language (Invariant Country)", ".", ",", "{1:D2}/{0:D2}/{2}"};
constexpr Culture kCultures[] = {
    {"en-GB", "English (United Kingdom)", ".", ",", "{0:D2}/{1:D2}/{2}"},
    {"fr-FR", "French (France)", ",", kNoBreakSpace, "{0:D2}/{1:D2}/{2}"},
    {"it-IT", "Italian (Italy)", ",", ".", "{0:D2}/{1:D2}/{2}"},
    {"de-DE", "German (Germany)", ",", ".", "{0:D2}.{1:D2}.{2}"},
    {"es-ES", "Spanish (Spain)", ",", ".", "{0:D2}/{1:D2}/{2}"},
    {"pt-PT", "Portuguese (Portugal)", ",", kNoBreakSpace, "{0:D2}/{1:D2}/{2}"},
    {"pl-PL", "Polish (Poland)", ",", kNoBreakSpace, "{0:D2}.{1:D2}.{2}"},
    {"ru-RU", "Russian (Russia)", ",", kNoBreakSpace, "{0:D2}.{1:D2}.{2}"},
    {"ja-JP", "Japanese (Japan)", ".", ",", "{2}/{1:D2}/{0:D2}"},
    {"zh-CN", "Chinese (Simplified, China)", ".", ",", "{2}/{1}/{0}"},
    {"zh-TW", "Chinese (Traditional, Taiwan)", ".", ",", "{2}/{1}/{0}"},
    {"ko-KR", "Korean (Korea)", ".", ",", "{2}-{1:D2}-{0:D2}"},
    {"en-US", "English (United States)", ".", ",", "{1}/{0}/{2}"},
    {"pt-BR", "Portuguese (Brazil)", ",", ".", "{0:D2}/{1:D2}/{2}"},
    {"es-MX", "Spanish (Mexico)", ".", ",", "{0:D2}/{1:D2}/{2}"},
    {"fr-CA", "French (Canada)", ",", kNoBreakSpace, "{2}-{1:D2}-{0:D2}"},
    {"tr-TR", "Turkish (Turkey)", ",", ".", "{0:D2}.{1:D2}.{2}"},
};

// Starts at the invariant culture, so Current has something to refer to before any choice.
struct Chosen {
    const Culture* culture = &kInvariant;
};

}  // namespace

const Culture& Culture::Invariant() {
    return kInvariant;
}

// The name must match in full: "en" and "en-gb" both give null. The invariant culture is not in
// the table and is not found here.
const Culture* Culture::Find(std::string_view name) {
    for (const Culture& culture : kCultures) {
        if (culture.name == name) return &culture;
    }
    return nullptr;
}

const Culture& Culture::Current() {
    return *engine::ProcessState<Chosen>().culture;
}

// Only the address is kept, so the culture must outlive its use; those from Find and Invariant do.
void Culture::SetCurrent(const Culture& culture) {
    engine::ProcessState<Chosen>().culture = &culture;
}

}  // namespace QM
