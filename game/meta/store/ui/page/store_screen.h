/*
 * Declares the store page of the carousel, which fills a list with its own sections and then with
 * those of the server. Requests for a rebuild meet in one flag that OnUpdate acts on, while
 * routines do the waiting for data and for the list to settle. What the page needs for its whole
 * life is set up in OnCreated and given back in OnDestroyed; showing and hiding handle only the
 * messages and scrolling of the open page.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/meta/store/model/store_messages.h"
#include "game/meta/store/ui/page/jagged_list_game_server.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/layout/configurable_layout_groups.h"

class JaggedListLayoutBuilder;
struct Season;

// The first page: all that is on sale, in sections. It is shown with a ScrollPayload, or with a link's "section" and
// "row", to begin there.
class StoreScreen : public CorvaneCarouselScreen {
public:
    static void Describe(engine::TypeBuilder<StoreScreen>& type);
    using ScrollPayload = StoreScrollPayload;

    std::optional<NotificationDisplay> GetNotificationDisplay() const override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    // MakesItEven adds one filler tile when a call has added an odd number of tiles.
    enum class FillerPanel { None, MakesItEven };

    void Listen();
    bool IsInSight() const;
    bool CanBuild() const;  // the client is signed in, and this page is there for it
    void BeginToBuild();
    engine::Routine PopulateLayout();
    void BuildClientSections();
    void BuildYourOffers();
    void BuildFeatured();
    void BuildSpecials();
    // Adds nothing when tiles is 0, so callers need not check for an empty section.
    void Append(const JaggedListLayoutBuilder& builder, int tiles);
    // Adds to addedTiles without resetting it, so one counter can serve several calls for a
    // section and must start at 0.
    static void AddStoreItemsToShopSection(JaggedListLayoutBuilder& builder, const std::vector<StoreItemPtr>& items,
                                           const std::string& templateName, int tileWidth, int tileHeight,
                                           int& addedTiles, FillerPanel filler = FillerPanel::None);
    static void ShowPassToWhoeverLacksIt();
    void SetUpCometStage();

    void ScrollTo(const ScreenPayload& payload);
    void OnScrollStoreToRow(const StoreScrollPayload& place);
    engine::Routine ScrollStoreToRow(StoreScrollPayload place);

    // A locked page takes no new request but keeps one already pending. Nothing is lost, as
    // unlocking sets the flag itself.
    void RequestRebuild() { m_regenPending = m_regenPending || !IsLocked(); }
    void OnInventoryChanged();
    void OnTileHideStateChanged(AbstractJaggedListTile* /*tile*/) { RequestRebuild(); }
    void OnPlayerTierChangeInFrontEnd(int /*tier*/) { RequestRebuild(); }
    void OnGotNewActiveSeason(const Season* /*season*/);
    void OnPageLocked(const std::string& screenName, bool locked);
    void OnOffersRefreshed();
    void OnOfferExpired(const std::string& offerInstanceId);
    void OnGotTimersUpdateFromServer();
    void OnBackEndStateChange(BackEndState state);

    // Used without a null check from the first update on, so the page's data has to supply it.
    engine::Ref<JaggedList_GameServer> m_jaggedList;
    std::vector<engine::Ref<ConfigurableVerticalLayoutGroup>> m_configVertLayouts;

    engine::Ref<engine::SceneObject> m_cometStage;  // where an offer's comet stands before its camera
    engine::RoutineHandle m_buildRoutine;           // one at a time
    engine::RoutineHandle m_scrollCoroutine;
    // True once the waiting is over, even if the store had no items and nothing was added.
    bool m_wasBuilt = false;
    bool m_regenPending = false;
    // The number of tiles your offers got in the last build; 0 lets new server timers ask for
    // another.
    int m_yourOffersTileCount = 0;
    // The first lasts from OnCreated to OnDestroyed, the second from show to hide.
    QM::Listening m_listening, m_listeningWhileShown;
};
