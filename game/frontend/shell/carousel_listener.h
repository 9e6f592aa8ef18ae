#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/core/data/data_object.h"
#include "game/core/messages/listening.h"
#include "game/frontend/shell/ui_scene.h"
#include "game/online/requests/request_tracker.h"
#include "game/widgets/controls/button_handler_state.h"

class GameReplay;

namespace Messages {
inline constexpr QM::Message<QM::QMDataObjectPtr> OnFetchedReplayData{"OnFetchedReplayData"};
inline constexpr QM::Message<> OnOpenDetailsClicked{"OnOpenDetailsClicked"};
}  // namespace Messages

// Answers what concerns the whole front end: plus buttons, store tiles, counters and replays. It drives the search for
// a match, and leaves the front end, once, for a match or a reload.
class FrontEndCarouselListener : public ButtonHandlerState {
public:
    static void Describe(engine::TypeBuilder<FrontEndCarouselListener>& type);

    static void StartLocalMatch_Replay(std::shared_ptr<GameReplay> replay);
    static void LaunchDebugReplay(const std::string& sessionId);

    void Finish() override;

    void OnStarted() override;
    void OnUpdate() override;

protected:
    bool OnButtonClicked(const std::string& buttonID, ButtonHandler* button) override;

private:
    void Listen();

    static void OnRequestReplayDataComplete(const services::BackendAnswer& response);

    void OnShopButtonClicked(const StoreItemPtr& storeItem, const UICostPtr& displayedCost);
    void ExplainCurrencyPack(const StoreItem& pack);
    void OnStartMatchmaking(const std::string& endPoint);
    void OnPrepareGameComplete();
    void OnFENotificationCountChange(const std::string& screenID);
    void OnFetchedReplayData(const QM::QMDataObjectPtr& replayData);

    engine::Ref<FrontEndUIScene> m_frontendUIController;
    bool m_running = false;
    bool m_exitViaMatchMaking = false;
    QM::Listening m_listening;
};
