#include "game/core/text/culture.h"

#include "engine/base/process_state.h"

namespace QM {

namespace {

constexpr std::string_view kNoBreakSpace = "\u00A0";

constexpr Culture kInvariant{"", "Invariant Language (Invariant Country)", ".", ","};
constexpr Culture kCultures[] = {
    {"en-GB", "English (United Kingdom)", ".", ","},
    {"fr-FR", "French (France)", ",", kNoBreakSpace},
    {"it-IT", "Italian (Italy)", ",", "."},
    {"de-DE", "German (Germany)", ",", "."},
    {"es-ES", "Spanish (Spain)", ",", "."},
    {"pt-PT", "Portuguese (Portugal)", ",", kNoBreakSpace},
    {"pl-PL", "Polish (Poland)", ",", kNoBreakSpace},
    {"ru-RU", "Russian (Russia)", ",", kNoBreakSpace},
    {"ja-JP", "Japanese (Japan)", ".", ","},
    {"zh-CN", "Chinese (Simplified, China)", ".", ","},
    {"zh-TW", "Chinese (Traditional, Taiwan)", ".", ","},
    {"ko-KR", "Korean (Korea)", ".", ","},
    {"en-US", "English (United States)", ".", ","},
    {"pt-BR", "Portuguese (Brazil)", ",", "."},
    {"es-MX", "Spanish (Mexico)", ".", ","},
    {"fr-CA", "French (Canada)", ",", kNoBreakSpace},
    {"tr-TR", "Turkish (Turkey)", ",", "."},
};

struct Chosen {
    const Culture* culture = &kInvariant;
};

}  // namespace

const Culture& Culture::Invariant() {
    return kInvariant;
}

const Culture* Culture::Find(std::string_view name) {
    for (const Culture& culture : kCultures) {
        if (culture.name == name) return &culture;
    }
    return nullptr;
}

const Culture& Culture::Current() {
    return *engine::ProcessState<Chosen>().culture;
}

void Culture::SetCurrent(const Culture& culture) {
    engine::ProcessState<Chosen>().culture = &culture;
}

}  // namespace QM
