/*
 * Builds the payload a chest screen opens with and shows that screen. The constructors bring a
 * claimed chest or loose parts into the same form. The one-argument show chooses from the current
 * screen whether the new one is pushed or replaces it, then hands over to the two-argument one,
 * which does the showing. While no screen manager exists, nothing is shown.
 */
#include "game/meta/chests/model/opening/comet_screen_payload.h"

#include "game/ui/screens/screen_manager.h"
#include "game/widgets/widget_surroundings.h"

namespace {

StackInteraction InteractionFrom(const BaseScreen* current) {
    // With no current screen there is nothing to replace.
    if (!current) return StackInteraction::PushOnto;
    const std::string_view name = current->Type().ShortName();
    // Index 0 is a page too. The other two screens are matched by their short type names, so
    // renaming either type would turn its push into a replace.
    const bool leadsBack = CarouselPages::Get().GetIndex(&current->Type()) >= 0 || name == "EventDetailsScreen" ||
                           name == "VictoryRewardProgressionScreen";
    return leadsBack ? StackInteraction::PushOnto : StackInteraction::Replace;
}

}  // namespace

// A claim without awarded contents still makes a payload, with an empty list of rewards.
CometScreenPayload::CometScreenPayload(const ClaimedGacha& claimed, bool alreadyInClientInventory)
    : CometScreenPayload(claimed.gachaDefId, claimed.GetGachaVisualType(), claimed.awarded.value_or(GachaAwarded()),
                         claimed.trackedResponseId, alreadyInClientInventory) {}

CometScreenPayload::CometScreenPayload(const std::string& boxType, GachaVisualType visualType, GachaAwarded awarded,
                                       std::string trackedResponseId, bool alreadyInClientInventory,
                                       std::string storeId, GenericEventUIPtr eventUI,
                                       std::function<void()> actionOnShowCompleted, bool skipSummary)
    : StoreID(std::move(storeId)),
      GachaDetails(boxType, visualType, std::move(awarded), alreadyInClientInventory),
      TrackedResponseId(std::move(trackedResponseId)),
      ActionOnShowCompleted(std::move(actionOnShowCompleted)),
      EventUI(std::move(eventUI)),
      SkipSummary(skipSummary) {}

// The look comes as text and is parsed by GachaDetails. EventUI and SkipSummary keep their member
// defaults.
CometScreenPayload::CometScreenPayload(const std::string& boxType, const std::string& visualTypeName,
                                       GachaAwarded awarded, std::string trackedResponseId,
                                       bool alreadyInClientInventory, std::string storeId,
                                       std::function<void()> actionOnShowCompleted)
    : StoreID(std::move(storeId)),
      GachaDetails(boxType, visualTypeName, std::move(awarded), alreadyInClientInventory),
      TrackedResponseId(std::move(trackedResponseId)),
      ActionOnShowCompleted(std::move(actionOnShowCompleted)) {}

void CometScreenPayload::ShowWithScreenManager(const CometScreenPayload& payload) {
    // Needed here as well as in the other overload, because the current screen is asked for first.
    if (!ScreenManager::IsInstanceCreated()) return;
    ShowWithScreenManager(payload, InteractionFrom(ScreenManager::Instance()->CurrentScreen()));
}

void CometScreenPayload::ShowWithScreenManager(const CometScreenPayload& payload, StackInteraction stackInteraction) {
    if (!ScreenManager::IsInstanceCreated()) return;
    ScreenManager::Instance()->Show("CometScreen", payload, stackInteraction);
}
