/*
 * Runs the store page: it loads the art bundles, waits for the data, builds the sections and
 * scrolls to the place a caller asks for. Messages mostly set m_regenPending; OnUpdate then clears
 * the list once the game is in the front end and starts PopulateLayout, which adds the page's own
 * sections before it requests the served ones. One routine builds and another scrolls, and the
 * scroll waits until the list has the wanted section or is complete. Handlers that should work
 * only on the open page are held apart from those that last as long as the page.
 */
#include "game/meta/store/ui/page/store_screen.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>

#include "engine/time/clock.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/offers/offers_provider.h"
#include "game/meta/store/ui/page/jagged_list_layout_builder.h"
#include "game/meta/store/ui/tiles/store_item_tile.h"
#include "game/online/providers/client_compatibility_provider.h"
#include "game/platform/offers.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/ui/screens/screen_manager.h"

namespace {

using AssetBundles::AssetBundleManager;

// Loading, unloading and the wait for pictures all walk this list, so a bundle added here is
// covered by all three.
constexpr const char* c_bundles[] = {
    "shop/generic", "shop/hard_currency", "shop/soft_currency", "shop/offers", "shop/tier2",
    "shop/tier3",   "shop/tier4",         "shop/tier5",         "shop/tier6",  StoreManager::c_storeArtAssetBundle};
constexpr double c_longestWaitForPictures = 10;  // seconds

bool ArePicturesThere() {
    // A bundle that will never come counts as settled, or it would cost every build the full wait.
    return std::ranges::all_of(c_bundles, [](const std::string& bundle) {
        return AssetBundleManager::IsAssetBundleLoaded(bundle) || AssetBundleManager::WillNeverCome(bundle);
    });
}

// Takes a plain function pointer, so the lambdas passed in cannot capture anything.
std::vector<StoreItemPtr> ItemsWhere(bool (*isMeant)(const StoreItem&)) {
    return StoreManager::Instance()->ItemsWhere(isMeant);
}

// Both are needed: an offer marked as a progression but without rewards counts as having no
// ladder.
bool HasLadder(const Offer& offer) {
    return offer.config.hasProgression && !offer.config.ladderRewards.empty();
}

}  // namespace

void StoreScreen::Describe(engine::TypeBuilder<StoreScreen>& type) {
    type.Class<CorvaneCarouselScreen>("StoreScreen");
    ENGINE_FIELDS(m_jaggedList, m_configVertLayouts);
}

void StoreScreen::OnCreated() {
    CorvaneCarouselScreen::OnCreated();
    if (AssetBundleManager::IsManifestDownloaded()) {
        for (const char* const bundle : c_bundles) AssetBundleManager::LoadAssetBundle(bundle);
    }
    Listen();
}

void StoreScreen::OnDestroyed() {
    if (AssetBundleManager::IsManifestDownloaded()) {
        for (const char* const bundle : c_bundles) AssetBundleManager::UnloadAssetBundle(bundle, true);
    }
    // The page made the stage itself with Instantiate, so it has to destroy it too.
    if (m_cometStage) engine::Destroy(m_cometStage.Get());
    m_listening.Stop();
    m_listeningWhileShown.Stop();
    CorvaneCarouselScreen::OnDestroyed();
}

// --- When it is built

void StoreScreen::Listen() {
    // Most of these handlers only mark the page for a rebuild, so a burst of messages within one
    // frame costs one rebuild in OnUpdate. The handlers for the inventory and for scrolling act at
    // once.
    m_listening.To(Messages::OnInventoryChanged, this, &StoreScreen::OnInventoryChanged);
    m_listening.To(Messages::OnJaggedListTileHideStateChanged, this, &StoreScreen::OnTileHideStateChanged);
    m_listening.To(Messages::OnDailyDealsFirstArrived, this, &StoreScreen::RequestRebuild);
    m_listening.To(Messages::OnRequestStoreRefresh, this, &StoreScreen::RequestRebuild);
    m_listening.To(Messages::OnPlayerTierChangeInFrontEnd, this, &StoreScreen::OnPlayerTierChangeInFrontEnd);
    m_listening.To(Messages::OnGotNewActiveSeason, this, &StoreScreen::OnGotNewActiveSeason);
    m_listening.To(Messages::OnCarouselScreenDisabled, this, &StoreScreen::OnPageLocked);
    m_listening.To(Messages::OnOffersRefreshed, this, &StoreScreen::OnOffersRefreshed);
    m_listening.To(Messages::OnOfferExpired, this, &StoreScreen::OnOfferExpired);
    m_listening.To(Messages::OnGotTimersUpdateFromServer, this, &StoreScreen::OnGotTimersUpdateFromServer);
    m_listening.To(Messages::OnFTUE_ScrollStoreToRow, this, &StoreScreen::OnScrollStoreToRow);
}

void StoreScreen::OnPageLocked(const std::string& screenName, bool locked) {
    // While locked, the page drops requests for a rebuild; this one, made as it unlocks, makes up
    // for them.
    if (screenName == Name() && !locked) m_regenPending = true;
}

// It has a pass of its own.
void StoreScreen::OnGotNewActiveSeason(const Season* /*season*/) {
    // An empty list shows no old pass that would have to be replaced.
    if (m_jaggedList->HasContent()) RequestRebuild();
}

void StoreScreen::OnOffersRefreshed() {
    if (!OffersProvider::Instance()->GetActiveGlobalOffersOfType(OfferType::TimedVirtualGood).empty())
        m_regenPending = true;
}

void StoreScreen::OnOfferExpired(const std::string& offerInstanceId) {
    // The search covers recent offers as well, since one that has just expired may no longer be
    // among the active ones.
    const OfferPtr offer = OffersProvider::Instance()->GetRecentOrActiveOfferFromInstanceId(offerInstanceId);
    if (offer && offer->GetOfferType() == OfferType::TimedVirtualGood) m_regenPending = true;
}

void StoreScreen::OnGotTimersUpdateFromServer() {
    // Once the section of your offers has a tile, new timers from the server no longer rebuild the
    // page.
    if (m_yourOffersTileCount < 1) m_regenPending = true;
}

void StoreScreen::OnBackEndStateChange(BackEndState state) {
    // Heard only while the page is shown. OnUpdate would begin the build as well, as soon as
    // CanBuild allows it.
    if (state == BackEndState::Authenticated) BeginToBuild();
}

bool StoreScreen::CanBuild() const {
    return !IsLocked() && ClientCompatibilityProvider::IsAuthenticatedAndCompatible();
}

// The carousel moves it aside.
bool StoreScreen::IsInSight() const {
    // With a page 1080 wide, an x of -1079 is still in sight, while -1080 or 1080 is not.
    return std::abs(transform().LocalPosition().x) < engine::RectTransform::Of(sceneObject())->GetRect().width;
}

void StoreScreen::OnUpdate() {
    CorvaneCarouselScreen::OnUpdate();
    // Stands before the check below, so that a locked page out of sight rests as well.
    m_jaggedList->SetResting(!IsInSight());
    if (!CanBuild()) return;
    const bool isAtHome =
        CorvaneFSM::IsInstanceValid() && CorvaneFSM::Instance()->CurrentState() == GameStates::FrontEnd;
    // Away from the front end the request stays pending and is met on return. The list must be
    // cleared here, because PopulateLayout adds nothing to a list that has content.
    if (m_regenPending && isAtHome) {
        m_regenPending = m_wasBuilt = false;
        m_jaggedList->Clear();
    }
    if (!m_wasBuilt) BeginToBuild();  // again, too, if the player left while it waited
}

// --- Building it

void StoreScreen::BeginToBuild() {
    // OnUpdate calls this each frame until the page is built. While a build is still waiting,
    // further calls do nothing, so two builds cannot fill the list at once.
    if (m_buildRoutine.IsDone()) m_buildRoutine = StartRoutine(PopulateLayout());
}

// The waits for definitions, deals and season have no time limit, as the sections cannot do
// without them; only the wait for pictures has one. A failed fetch of the daily deals also ends
// its wait.
engine::Routine StoreScreen::PopulateLayout() {
    while (!StoreManager::Instance()->HasStoreDefinitions()) co_await engine::NextFrame{};
    while (!DailyDealsProvider::HasInstance() || !DailyDealsProvider::Instance()->HasFetchedOrFailed())
        co_await engine::NextFrame{};
    while (!SeasonsProvider::HasInstance() || !SeasonsProvider::Instance()->HasActiveSeason())
        co_await engine::NextFrame{};
    // The clock starts only when the data is there, so a slow sign-in does not use up the
    // allowance: data that arrives at second 40 leaves the pictures until second 50.
    const double latest = engine::Clock::SinceStartUnscaled() + c_longestWaitForPictures;
    while (!ArePicturesThere() && engine::Clock::SinceStartUnscaled() < latest) co_await engine::NextFrame{};
    // No wait follows from here on, so the rest runs in one go and no update sees a half-built set
    // of the page's own sections.
    m_wasBuilt = true;

    SetUpCometStage();
    ShowPassToWhoeverLacksIt();
    // A list that still has content is left as it is, or its sections would be added a second
    // time.
    if (StoreManager::Instance()->StoreItems().empty() || m_jaggedList->HasContent()) {
        m_yourOffersTileCount = 0;
    } else {
        // The page's own sections go in before the served layout is requested, which puts them
        // first.
        BuildClientSections();
        m_jaggedList->RequestLayoutData();
        Messaging::Dispatch(Messages::OnStoreItemsRefreshed);
    }
    for (const auto& group : m_configVertLayouts) group->MarkDirty();
}

void StoreScreen::SetUpCometStage() {
    // One stage serves all rebuilds. If its asset could not be loaded, the member stays empty and
    // the next build tries again.
    if (m_cometStage) return;
    const auto* const stage =
        AssetBundleManager::LoadAssetSync<engine::SceneObject>(BundleNames::UIGachaBoxes, "step_up_group");
    if (stage) m_cometStage = engine::Instantiate(*stage);
}

// It leads to the season's rewards, so it needs them.
void StoreScreen::ShowPassToWhoeverLacksIt() {
    // Has to run before BuildYourOffers, which picks passes by their custom visibility. Only the
    // first pass found is changed.
    const std::vector<StoreItemPtr> passes = ItemsWhere([](const StoreItem& item) { return item.IsVIPPass(); });
    if (passes.empty()) return;
    const ScreenManifest* const screens = ScreenManager::Instance()->Manifest();
    // The pass is offered if the player does not have this season's yet and the manifest knows the
    // rewards screen. Without a manifest it stays hidden.
    const bool isOffered = !SeasonsProvider::Instance()->IsLocalPlayerVipOfCurrentSeason() && screens &&
                           screens->GetMapping("VictoryRewardProgressionScreen");
    StoreManager::Instance()->SetCustomVisibility(passes.front()->StoreId(), isOffered, std::nullopt, false);
}

void StoreScreen::BuildClientSections() {
    BuildYourOffers();
    BuildFeatured();
    BuildSpecials();
}

void StoreScreen::Append(const JaggedListLayoutBuilder& builder, int tiles) {
    // A section without tiles is dropped here, so no heading stands over nothing.
    if (tiles > 0) m_jaggedList->InitLayout(builder.BuiltLayout());
}

void StoreScreen::AddStoreItemsToShopSection(JaggedListLayoutBuilder& builder, const std::vector<StoreItemPtr>& items,
                                             const std::string& templateName, int tileWidth, int tileHeight,
                                             int& addedTiles, FillerPanel filler) {
    // Counted apart from addedTiles, which runs on over several calls: after one banner, three
    // packs make 3 here, the filler makes it 4, and addedTiles goes from 1 to 5.
    int added = 0;
    for (const StoreItemPtr& item : items) {
        // Hidden items do not count, so they affect neither the filler nor whether the section
        // appears.
        if (item->GetShouldHideInStore(true)) continue;
        builder.AddTile(item->StoreId(), tileWidth, tileHeight, templateName, false);
        ++added;
    }
    constexpr const char* c_filler = "featuredFiller";
    // The filler is always 2 by 1, whatever size was passed in, so ask for it only with tiles of
    // that size.
    if (filler == FillerPanel::MakesItEven && added % 2 == 1) {
        builder.AddTile(c_filler, 2, 1, c_filler, false);
        ++added;
    }
    addedTiles += added;
}

void StoreScreen::BuildYourOffers() {
    JaggedListLayoutBuilder builder;
    int tiles = 0;
    builder.StartNewSection("yourOffers", "STR_STORE_SECTION_YOUR_OFFERS", std::nullopt, true);
    const auto isOfferedPass = [](const StoreItem& item) { return item.IsVIPPass() && item.CustomVis_Visible; };
    const auto isStarterPack = [](const StoreItem& item) { return item.IsStarterPack(); };
    const auto isTierPack = [](const StoreItem& item) { return item.IsTierPack(); };
    AddStoreItemsToShopSection(builder, ItemsWhere(isOfferedPass), "seasonPassTile", 4, 1, tiles);
    AddStoreItemsToShopSection(builder, ItemsWhere(isStarterPack), "starterPack", 2, 1, tiles);
    AddStoreItemsToShopSection(builder, ItemsWhere(isTierPack), "tierPack", 2, 1, tiles);
    // Each comet is added by its own call because its width depends on its offer: 4 with a ladder,
    // 2 without. A comet with no active offer gets no tile.
    for (const StoreItemPtr& comet :
         ItemsWhere([](const StoreItem& item) { return item.IsComet() && item.IsOfferVirtualGood(); })) {
        const OfferPtr offer = OffersProvider::Instance()->GetActiveOfferByProductId(comet->StoreId());
        if (offer) AddStoreItemsToShopSection(builder, {comet}, "stepUpCometTile", HasLadder(*offer) ? 4 : 2, 1, tiles);
    }
    // Stored even when it is 0, since OnGotTimersUpdateFromServer rebuilds the page only in that
    // case.
    m_yourOffersTileCount = tiles;
    Append(builder, tiles);
}

void StoreScreen::BuildFeatured() {
    JaggedListLayoutBuilder builder;
    int tiles = 0;
    builder.StartNewSection("featured", "STR_STORE_SECTION_FEATURED", std::nullopt, false);
    const auto isBanner = [](const StoreItem& item) { return item.IsFeaturedBanner(); };
    // Starter and tier packs have their place among your offers and would otherwise appear twice.
    const auto isPack = [](const StoreItem& item) {
        return item.IsPack() && !item.IsStarterPack() && !item.IsTierPack();
    };
    AddStoreItemsToShopSection(builder, ItemsWhere(isBanner), "bannerPack", 4, 1, tiles);
    // Evenness is judged on the packs alone; the banners, added by the call before, do not count.
    AddStoreItemsToShopSection(builder, ItemsWhere(isPack), "pack", 2, 1, tiles, FillerPanel::MakesItEven);
    Append(builder, tiles);
}

void StoreScreen::BuildSpecials() {
    JaggedListLayoutBuilder builder;
    int tiles = 0;
    builder.StartNewSection("specials", "STR_STORE_SECTION_SPECIALS", std::nullopt, false);
    const auto isSpecial = [](const StoreItem& item) { return item.IsSpecialPack(); };
    AddStoreItemsToShopSection(builder, ItemsWhere(isSpecial), "pack", 2, 1, tiles);
    Append(builder, tiles);
}

// --- Showing it

void StoreScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnShowStarted(payload, stackInteraction);
    if (IsLocked()) return;
    // Stopping first keeps a second show without a hide between from registering the handler
    // twice.
    m_listeningWhileShown.Stop();
    m_listeningWhileShown.To(Messages::OnBackEndStateChange, this, &StoreScreen::OnBackEndStateChange);
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, std::string("OnStoreShown"));
    // Ends a scroll left from an earlier visit even if the new payload names no place.
    StopRoutine(m_scrollCoroutine);
    ScrollTo(payload);
    for (JaggedListTile_StoreItem* const tile : m_jaggedList->GetTilesOfType<JaggedListTile_StoreItem>())
        tile->TriggerUnstartedExpiryTimer();
    Messaging::Dispatch(Messages::OnSnapUINotificationUpdate);
}

void StoreScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    CorvaneCarouselScreen::OnHideCompleted(payload, stackInteraction);
    m_listeningWhileShown.Stop();
    if (DailyDealsProvider::HasInstance()) DailyDealsProvider::Instance()->ClearStoreNotifications();
    m_jaggedList->StopAllMovement();
}

void StoreScreen::ScrollTo(const ScreenPayload& payload) {
    if (const StoreScrollPayload* const place = payload.As<StoreScrollPayload>()) return OnScrollStoreToRow(*place);
    const auto* const link = payload.As<std::map<std::string, std::string>>();
    // A link without a section leaves the list where it is, even if it names a row.
    if (!link || !link->contains("section")) return;
    int row = -1;
    if (const auto given = link->find("row"); given != link->end()) {
        const std::string& text = given->second;
        int number = 0;
        // The whole text has to be a number: "3" gives row 3, while "3a", an empty text or a
        // number too large for an int leave -1.
        const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
        if (read.ec == std::errc() && read.ptr == text.data() + text.size()) row = number;
    }
    OnScrollStoreToRow({link->at("section"), row});
}

void StoreScreen::OnScrollStoreToRow(const StoreScrollPayload& place) {
    // The latest request wins; two scrolls would pull the list to different places.
    StopRoutine(m_scrollCoroutine);
    m_scrollCoroutine = StartRoutine(ScrollStoreToRow(place));
}

// The place is taken by value, because the routine lives on after the caller's reference may be
// gone.
engine::Routine StoreScreen::ScrollStoreToRow(StoreScrollPayload place) {
    // An unknown section must not hold the routine for ever, so the wait also ends once the list
    // is complete.
    while (!m_jaggedList->HasContent() || (!m_jaggedList->FindSection(place.SectionId) && !m_jaggedList->IsComplete()))
        co_await engine::NextFrame{};
    co_await engine::EndOfFrame{};  // a new section has its place only now
    while (m_jaggedList->IsContentMoving()) co_await engine::NextFrame{};
    m_jaggedList->SetSlideTarget(place.SectionId, place.RowIndex);
}

// --- Its badge

std::optional<StoreScreen::NotificationDisplay> StoreScreen::GetNotificationDisplay() const {
    // No display at all differs from a display of 0, which an unlocked page gives when nothing is
    // new.
    if (IsLocked() || !PlayerManager::IsInstanceValid() || !PlayerManager::Player().Inventory() ||
        !TutorialProgress::Get().IsSetComplete(TutorialSets::c_lastBattle))
        return std::nullopt;
    return NotificationDisplay{m_jaggedList->GetNotificationCount()};
}

void StoreScreen::OnInventoryChanged() {
    // The message carries the page's name and no number; the count comes from
    // GetNotificationDisplay.
    if (!IsLocked() && TutorialProgress::Get().IsLastSetComplete())
        Messaging::Dispatch(Messages::OnFENotificationCountChange, std::string("StoreScreen"));
}
