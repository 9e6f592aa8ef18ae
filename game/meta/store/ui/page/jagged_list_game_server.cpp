/*
 * Fetches the list's last sections from the server and appends them once the earlier ones are in.
 * The answer and the call of RequestLayoutData may come in either order: an early answer waits in
 * m_received. After a rebuild, the place noted by Clear and the spare room hold the view steady
 * while Settle waits for the new sections to be laid out.
 */
#include "game/meta/store/ui/page/jagged_list_game_server.h"

#include <algorithm>

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/layout_element.h"
#include "game/core/services/tutorial_progress.h"
#include "game/meta/store/model/deals/daily_deals_provider.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/requests/request_tracker.h"
#include "game/player/model/player_messages.h"
#include "game/ui/layout/configurable_layout_groups.h"
#include "game/widgets/parts.h"

void JaggedList_GameServer::Describe(engine::TypeBuilder<JaggedList_GameServer>& type) {
    type.Class<JaggedList>("JaggedList_GameServer");
    ENGINE_FIELDS(m_roomForMore);
}

void JaggedList_GameServer::Clear() {
    // Has to be read before the base's Clear empties the section list. A second Clear with no
    // content in between keeps the place from the first.
    if (HasContent()) m_placeToKeep = PlaceInView();
    if (m_roomForMore && HasContent()) {
        m_roomForMore->SetPreferredHeight(m_listScrollView->Content()->GetRect().height);
        ShowPart(m_roomForMore, true);  // what goes into the list next may take a while
    }
    JaggedList::Clear();
    // m_waitingForLayout stays as it is: an answer still under way will serve the rebuilt list,
    // and no second request is sent meanwhile.
    m_responseEverReceived = false;
    m_isAwaited = false;
    m_received.reset();
}

void JaggedList_GameServer::RequestLayoutData() {
    m_isAwaited = true;
    ShowPart(m_roomForMore, !m_responseEverReceived);
    if (m_received) return AppendReceived();
    if (!m_responseEverReceived && !m_waitingForLayout && !ListId().empty()) SendRequest();
}

void JaggedList_GameServer::SendRequest() {
    m_waitingForLayout = true;
    GSRequestTracker::Send(JaggedList_GetLayoutRequest(ListId()), WhileAlive(this, &JaggedList_GameServer::OnAnswer),
                           false);
}

void JaggedList_GameServer::OnAnswer(const services::BackendAnswer& answer) {
    // Cleared on failure too, or the retry from OnUpdate would be held back by the test in
    // RequestLayoutData.
    m_waitingForLayout = false;
    const auto layout = ScriptDataOf<JaggedList_GetLayoutResponse::ScriptData>(answer);
    if (!layout) return m_retryTimer.OnFailure();
    m_retryTimer.Reset();
    m_received = layout->sectionData;
    if (m_isAwaited) AppendReceived();
}

void JaggedList_GameServer::AppendReceived() {
    std::vector<SectionData> sections = std::move(*m_received);
    // Emptied so that a later request can't append the same sections again.
    m_received.reset();
    if (!DailyDealsProvider::Instance()->HasDeals())
        std::erase_if(sections, [](const SectionData& section) { return section.sectionId == "dailyDeals"; });
    InitLayout(sections);
    Messaging::Dispatch(Messages::OnDirtyConfigurableLayouts);  // they froze before a late answer
    m_responseEverReceived = true;
    // Positions must be up to date before Settle, which reads them to restore the view.
    engine::CanvasUpdate::UpdateNow();
    constexpr int c_framesOfLayout = 5;
    m_framesUntilSettled = c_framesOfLayout;
    Settle();  // what is drawn next has its place already
    Messaging::Dispatch(Messages::OnRequestTriggerTutorial, std::string("OnStoreContentsReceived"));
    Messaging::Dispatch(Messages::OnSnapUINotificationUpdate);  // the buttons have their badges only now
    Messaging::Dispatch(Messages::OnFENotificationCountChange, std::string("StoreScreen"));
}

void JaggedList_GameServer::OnUpdate() {
    JaggedList::OnUpdate();
    if (m_retryTimer.TakeIfDue() && m_isAwaited) RequestLayoutData();
    if (m_framesUntilSettled > 0) Settle();
}

// The room goes once the new sections have their heights, or the page would slip to the end of what has.
void JaggedList_GameServer::Settle() {
    // Counting from 5, the call in AppendReceived and the next three updates restore the place,
    // and the fourth update hides the room.
    if (--m_framesUntilSettled == 0) {
        ShowPart(m_roomForMore, !m_responseEverReceived);
    } else if (m_placeToKeep) {
        ReturnTo(*m_placeToKeep);
    }
}
