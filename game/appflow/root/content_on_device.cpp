/*
 * Works with sets of bundles from three sides: what the device holds, what a deck or event needs,
 * and what a replay needs. Sets cross the interfaces as plain BundleBits and are wrapped in
 * BundlesSet_QM again to be looked up by name. IsOnDevice and OfferDownload both take a replay's
 * needs from BundlesOfReplay, so what is checked is also what is fetched. An accepted offer goes
 * through DownloadForReplay, which looks at the storage before it requests anything.
 */
#include "game/appflow/root/content_on_device.h"

#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/deck_bundles.h"
#include "game/appflow/downloads/runtime_downloader.h"
#include "game/match/arena/arena_selector.h"
#include "game/meta/events/model/data/timed_events_data_store.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/standard_dialogs/general.h"
#include "game/widgets/dialogs/message_box.h"

namespace {

// Built anew for each question and kept nowhere in this code.
BundlesSet_QM BundlesOnDevice() {
    BundlesSet_QM set;
    set.Init();
    return set;
}

BundlesSet_QM BundlesOfReplay(const ReplayContentCheck::Needed& needed) {
    BundlesSet_QM set = BundlesSet::FromDeck(needed.unitIds);
    // Training has a bundle of its own and must be settled before the clamp below, which knows
    // only the tiers from 1 up.
    if (needed.matchTier == ArenaSelector::c_trainingTier) {
        set.Set("arena/training_level", true);
        return set;
    }
    // With 10 tier arenas, a recorded tier of 12 counts as 10 and one of -3 as 1. std::clamp needs
    // the upper bound to be at least 1, so there must be a tier arena.
    const int tier = std::clamp(needed.matchTier, 1, ArenaSelector::NumTierArenas());  // as the match will take it
    set.Set("arena/" + ArenaDefinitionData::Instance().GetTieredArena(tier).ArenaEnvironment(), true);
    return set;
}

void DownloadForReplay(const BundlesSet_QM& required, bool insideFeed) {
    constexpr int c_megabytes = ReplayContentCheck::c_approxDownloadSize;
    const auto storage = BundledContentManager::PollStorageSpace(c_megabytes);
    // When the storage is refused nothing is requested. The player gets the message instead, and
    // inside the feed the open dialog has to be completed first to let it through.
    if (BundledContentManager::Refuses(storage)) {
        BundledContentManager::Instance()->DisplayStorageStateMessageIfNeeded(storage, c_megabytes);
        if (insideFeed)
            UIDialogManager::Instance()->CompleteCurrentDialog(std::nullopt);  // the message waits behind it
        return;
    }
    // The flag asks for a popup when the download is done, so one is wanted only outside the feed.
    BundledContentManagerRuntime::Instance()->RequestToDownloadBundleSet(required, !insideFeed);
}

// Null when no dialog is open, when it has no UI bound to it, or when no message box lies below
// that UI. Inactive objects are searched too, as the box may be switched off until it is shown.
UIMessageBox* BoxOfCurrentDialog() {
    const DialogInstancePtr dialog = UIDialogManager::Instance()->CurrentDialog();
    const UIDialog* const panel = dialog ? dialog->BoundDialogUI() : nullptr;
    return panel ? panel->sceneObject().GetComponentBelow<UIMessageBox>(engine::Inactive::Include) : nullptr;
}

}  // namespace

// The object is a function static, so the pointers given to both interfaces stay good after the
// return, and a second call hands in the same object.
void ContentOnDevice::HandIn() {
    static ContentOnDevice content;
    MatchContent::Set(&content);
    ReplayContentCheck::Set(&content);
}

// --- For matchmaking

BundleBits ContentOnDevice::OnDevice() const {
    return BundlesOnDevice().GetIntArray();
}

BundleBits ContentOnDevice::OfEquippedDeck() const {
    return BundlesSet::FromEquippedDeck().GetIntArray();
}

std::optional<BundleBits> ContentOnDevice::OfEventDeck(const std::string& eventInstanceId) const {
    const TimedEventInstancePtr event = TimedEventsDataStore::Instance()->GetEventInstanceFromId(eventInstanceId);
    // No value means an unknown event or one without a preset deck, which is not the same as an
    // empty set of needs.
    if (!event || !event->PresetDeck) return std::nullopt;
    return event->DataRequiredForEvent().GetIntArray();
}

// Goes from the unit's id to its bundle's name and then to that bundle's bit. Without the contents
// table, or for a unit it does not list, the answer is false.
bool ContentOnDevice::HasUnit(const BundleBits& set, const std::string& unitId) const {
    const BundleContents* const contents = BundleContents::Instance();
    const auto* const unit = contents ? contents->FindBundleForUnitInGame(unitId) : nullptr;
    return unit && BundlesSet_QM(set).Get(unit->m_bundleName);
}

bool ContentOnDevice::HasArena(const BundleBits& set, const std::string& environment) const {
    return BundlesSet_QM(set).Get("arena/" + environment);
}

bool ContentOnDevice::HasRoomFor(int megabytes) {
    return !BundledContentManager::Refuses(BundledContentManager::PollStorageSpace(megabytes));
}

void ContentOnDevice::RequestToDownloadBundleSet(const BundleBits& set, bool showPopupWhenDone) {
    BundledContentManagerRuntime::Instance()->RequestToDownloadBundleSet(BundlesSet_QM(set), showPopupWhenDone);
}

// --- For replays

bool ContentOnDevice::IsOnDevice(const Needed& needed) const {
    return BundlesOnDevice().HasRequirement(BundlesOfReplay(needed));
}

// Inside the feed it asks in that dialog's own box: a queued one would come after it.
void ContentOnDevice::OfferDownload(const Needed& needed, bool insideFeed) {
    constexpr const char *c_title = "STR_USER_ERROR_MISSING_CONTENT_TITLE",
                         *c_body = "STR_USER_ERROR_MISSING_CONTENT_REPLAY_BODY",
                         *c_bodyInFeed = "STR_USER_ERROR_MISSING_CONTENT_REPLAY_BODY_NO_POPUP",
                         *c_notNow = "STR_BUTTON_NOT_NOW", *c_now = "STR_BUTTON_DOWNLOAD_NOW";
    const BundlesSet_QM required = BundlesOfReplay(needed);
    // If the feed's dialog has no box, this falls through to the queued dialog, and the download
    // then counts as one outside the feed.
    if (UIMessageBox* const box = insideFeed ? BoxOfCurrentDialog() : nullptr) {
        // The set is captured by value because the answer comes after this function and its locals
        // are gone.
        return box->Show(c_title, c_bodyInFeed, c_now, c_notNow, [required](UIMessageBox::Result result) {
            if (result == UIMessageBox::Result::OK) DownloadForReplay(required, true);
        });
    }
    DialogDefinition_General(false, c_title, "", c_body, c_notNow, c_now, false)
        .EnqueueNow([required](const DialogChoice& choice) {
            // Here "not now" is the first button and "download now" the second, counted from zero,
            // hence "button1". The box above takes them the other way round.
            if (choice == "button1") DownloadForReplay(required, false);
        });
}
