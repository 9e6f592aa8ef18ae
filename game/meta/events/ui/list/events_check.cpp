#include "game/meta/events/ui/list/events_check.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "game/core/data/data_file.h"
#include "game/meta/events/ui/list/timed_events_list_display.h"
#include "game/online/requests/record.h"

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
    const auto* const file = dynamic_cast<const QM::DataFile*>(engine::Content::Load("server/events"));
    if (!file || !file->data.Map()) return {};
    return TryReadRecord<ServedEvents>(ToJson(*file->data.Map())).value_or(ServedEvents());
}

}  // namespace

std::vector<std::string> CheckEventLooks() {
    std::vector<std::string> faults;
    const auto* const page = dynamic_cast<const engine::SceneObject*>(engine::Content::Load("frontend/events/page"));
    const auto* const list =
        page ? page->GetComponentBelow<TimedEventsListDisplay>(engine::Inactive::Include) : nullptr;
    const std::vector<std::string> pictures = engine::Content::Paths("ui/events_dressing");
    for (const ServedEvent& event : ReadServedEvents().events) {
        const auto require = [&](bool isThere, const std::string& what) {
            if (!isThere) faults.push_back("content/server/events.json: " + event.eventId + ": no " + what);
        };
        const UIConfig& look = event.config.ui;
        if (look.bannerConfig)
            require(list && list->HasBannerPanel(look.bannerConfig->bannerId),
                    "panel for the banner \"" + look.bannerConfig->bannerId + "\"");
        if (!look.genericConfig) continue;
        for (const auto& [slot, picture] : look.genericConfig->textures)
            require(std::ranges::find(pictures, "ui/events_dressing/" + picture) != pictures.end(),
                    "picture \"" + picture + "\"");
        require(look.genericConfig->textures.contains("keyImage"), "keyImage");
    }
    return faults;
}
