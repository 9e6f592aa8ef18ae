/*
 * Tests that the links and reminders named in content lead to something real, and returns what
 * doesn't as readable lines. Quests are checked against the known links, the tags on the scrolling
 * pages and the icon table, and reminders against the notification types and the texts. Both
 * checks append to one list and stop early only when there is no scheduler to ask.
 */
#include "game/platform/ui/platform_check.h"

#include <set>

#include "game/core/text/text.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/online/requests/served_data.h"
#include "game/platform/model/deeplink_tooltip_assets.h"
#include "game/platform/ui/links/deep_linking_manager.h"
#include "game/platform/ui/reminders/local_notification_scheduler.h"
#include "game/ui/text/tag.h"

namespace {

using services::Json;
using Faults = std::vector<std::string>;

// Inactive objects are searched too, so a tag inside a panel that starts out hidden still counts
// as present. A tag that stands on several pages is kept once.
std::set<std::string> TagsOfPages() {
    std::set<std::string> tags;
    for (const std::string_view page : FrontEndUIScene::s_scrollingScreenNames) {
        for (const engine::SceneObject* const root : engine::Content::LoadScene(page)) {
            for (const UITag* const tag : root->GetComponentsBelow<UITag>(engine::Inactive::Include))
                tags.insert(tag->TagName());
        }
    }
    return tags;
}

void CheckQuestLinks(Faults& faults) {
    const std::set<std::string> tags = TagsOfPages();
    const Json quests = ServedData("quests");
    for (const Json& quest : quests["journey"].Items()) {
        // A broken rule is recorded and the next one still tested, so one quest can add up to
        // three faults.
        const auto require = [&](bool holds, const std::string& fault) {
            if (!holds) faults.push_back("content/server/quests.json: " + quest["id"].AsString() + ": " + fault);
        };
        const std::string &link = quest["link"].AsString(), &place = quest["linkTo"].AsString(),
                          &icon = quest["icon"].AsString();
        require(DeepLinkingManager::IsKnown(link), "the link \"" + link + "\" leads nowhere");
        // A quest may leave its place empty, as a link can lead to a screen without pointing at
        // anything on it. Link and icon have no such exception.
        require(place.empty() || tags.contains(place), "no page has the tag \"" + place + "\"");
        const auto found = DeeplinkTooltipAssets::ByTooltipIconName().find(icon);
        require(found != DeeplinkTooltipAssets::ByTooltipIconName().end(),
                "DeeplinkTooltipAssets has no icon \"" + icon + "\"");
    }
    // This goes through the whole icon table, so a missing picture shows up even if no quest uses
    // its icon.
    for (const auto& [name, set] : DeeplinkTooltipAssets::ByTooltipIconName()) {
        if (!engine::Content::Has("ui/generic/deeplinks/" + set.UISpriteName))
            faults.push_back("resources/Data/DeeplinkTooltipAssets: no picture \"" + set.UISpriteName + "\"");
    }
}

void CheckReminders(Faults& faults) {
    const auto* const object =
        dynamic_cast<const engine::SceneObject*>(engine::Content::Load("notifications/reminders"));
    // A missing object, one of another kind and one without the scheduler component all end as
    // null here and give the same fault.
    const auto* const scheduler = object ? object->GetComponent<LocalNotificationScheduler>() : nullptr;
    if (!scheduler) return faults.push_back("there is no content/notifications/reminders.json");
    // Walking the enum and not the entries is what reveals a type added without an entry.
    // RequestNotification drops such a type silently, so it would otherwise go unnoticed.
    for (const engine::EnumMember& type : EnumTableOf(NotificationType{}).members) {
        const auto kind = static_cast<NotificationType>(type.number);
        if (kind == NotificationType::Generic || kind == NotificationType::Debug) continue;
        const auto* const entry = scheduler->GetDataFromNotificationType(kind);
        if (!entry) {
            faults.push_back("content/notifications/reminders.json: no entry for " + std::string(type.name));
            continue;
        }
        // Title and body are tested separately, so one entry can give two faults.
        for (const std::string& id : {entry->TitleLocId, entry->BodyLocId}) {
            if (!QM::Text::ExistsAndHasValue(id))
                faults.push_back("content/notifications/reminders.json: " + entry->Key + ": no text " + id);
        }
    }
}

}  // namespace

std::vector<std::string> CheckLinksAndReminders() {
    Faults faults;
    CheckQuestLinks(faults);
    CheckReminders(faults);
    return faults;
}
