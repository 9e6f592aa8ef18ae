#include "game/meta/events/ui/list/events_check.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "game/meta/events/ui/list/timed_events_list_display.h"
#include "game/online/requests/record.h"
#include "game/online/requests/served_data.h"

namespace {

struct ServedEvent {
    struct Config {
        void Fields(RecordFields& field) { field("ui", ui); }
        UIConfig ui;
    };
    void Fields(RecordFields& field) { field("eventId", eventId)("config", config); }

    std::string eventId;
    Config config;
};

struct ServedEvents {
    void Fields(RecordFields& field) { field("events", events); }
    std::vector<ServedEvent> events;
};

ServedEvents ReadServedEvents() {
    return TryReadRecord<ServedEvents>(ServedData("events")).value_or(ServedEvents());
}

// A slot that nothing wears, or a colour that can't be read, would go without a word.
template <class Map, class... Slots>
std::vector<std::string> UnknownSlots(const Map& theme, Slots... identifiers) {
    std::vector<std::string> unknown;
    for (const auto& [slot, value] : theme) {
        const auto isIn = [&](const engine::EnumTable& table) {
            return std::ranges::find(table.members, slot, &engine::EnumMember::name) != table.members.end();
        };
        if (!(isIn(EnumTableOf(identifiers)) || ...)) unknown.push_back(slot);
    }
    return unknown;
}

std::vector<std::string> FaultsOf(const GenericEventUIConfig& theme, const SpecialEffectsDisplay* effects) {
    std::vector<std::string> faults;
    const std::vector<std::string> pictures = engine::Content::Paths("ui/events_dressing");
    for (const auto& [slot, picture] : theme.textures) {
        if (std::ranges::find(pictures, "ui/events_dressing/" + picture) == pictures.end())
            faults.push_back("no picture \"" + picture + "\"");
    }
    for (const auto& [slot, text] : theme.strings) {
        if (!text.starts_with("STR_")) faults.push_back("\"" + text + "\" is no text's id, and nobody could read it");
    }
    if (!theme.textures.contains("keyImage")) faults.emplace_back("no keyImage");
    for (const auto& unknown :
         {UnknownSlots(theme.textures, GenericEventUIImage::Identifier()),
          UnknownSlots(theme.colors, GenericEventUITint::Identifier(), GenericEventRendererTint::Identifier()),
          UnknownSlots(theme.gradientColors, GenericEventUIGradient::Identifier())}) {
        for (const std::string& slot : unknown) faults.push_back("nothing wears \"" + slot + "\"");
    }
    const auto requireColor = [&](const std::string& color) {
        if (!GenericEventUIConfig::TryReadColor(color)) faults.push_back("no colour: \"" + color + "\"");
    };
    for (const auto& [slot, color] : theme.colors) requireColor(color);
    for (const auto& [slot, keys] : theme.gradientColors) {
        for (const GenericEventUIConfig::GradientKeyData& key : keys) requireColor(key.color);
    }
    for (const auto& [key, isShown] : theme.specialEffects) {
        if (!effects || !effects->Knows(key)) faults.push_back("no effect \"" + key + "\"");
    }
    return faults;
}

template <class Part>
const Part* FindIn(const char* path) {
    const auto* const made = dynamic_cast<const engine::SceneObject*>(engine::Content::Load(path));
    return made ? made->GetComponentBelow<Part>(engine::Inactive::Include) : nullptr;
}

}  // namespace

std::vector<std::string> CheckEventLooks() {
    std::vector<std::string> faults;
    const auto* const list = FindIn<TimedEventsListDisplay>("frontend/events/page");
    const auto* const effects = FindIn<SpecialEffectsDisplay>("frontend/events/effects");
    for (const ServedEvent& event : ReadServedEvents().events) {
        const std::string place = "content/server/events.json: " + event.eventId + ": ";
        const UIConfig& look = event.config.ui;
        if (look.bannerConfig && !(list && list->HasBannerPanel(look.bannerConfig->bannerId)))
            faults.push_back(place + "no panel for the banner \"" + look.bannerConfig->bannerId + "\"");
        if (!look.genericConfig) continue;
        for (const std::string& fault : FaultsOf(*look.genericConfig, effects)) faults.push_back(place + fault);
    }
    return faults;
}
