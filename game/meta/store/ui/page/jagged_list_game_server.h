#pragma once

#include <optional>
#include <vector>

#include "game/meta/store/ui/page/jagged_list.h"
#include "game/online/requests/base_request.h"
#include "game/online/requests/retry_timer.h"

struct JaggedList_GetLayoutRequest : BaseRequest {
    explicit JaggedList_GetLayoutRequest(const std::string& listId) : BaseRequest("JaggedList_GetLayout") {
        SetEventAttribute("listId", listId);
    }
};

struct JaggedList_GetLayoutResponse {
    struct ScriptData {
        void Fields(RecordFields& field) { field("sectionData", sectionData); }
        std::vector<SectionData> sectionData;
    };
};

// A list whose last sections come from the server. What was in view before the list was built anew stays there: while
// those sections are on their way, there is room for them.
class JaggedList_GameServer : public JaggedList {
public:
    static void Describe(engine::TypeBuilder<JaggedList_GameServer>& type);

    void RequestLayoutData();  // once the list has all that goes before
    void Clear() override;
    bool IsComplete() const { return m_responseEverReceived; }

    void OnUpdate() override;

private:
    void SendRequest();
    void OnAnswer(const services::BackendAnswer& answer);
    void AppendReceived();
    void Settle();

    engine::Ref<engine::LayoutElement> m_roomForMore;
    std::optional<Place> m_placeToKeep;
    int m_framesUntilSettled = 0;  // while the page is away they wait

    bool m_waitingForLayout = false;
    bool m_responseEverReceived = false;
    bool m_isAwaited = false;                            // what comes before is in the list
    std::optional<std::vector<SectionData>> m_received;  // too early for that
    RetryTimer m_retryTimer;
};
