#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/raycaster.h"
#include "engine/types/event.h"
#include "game/core/messages/listening.h"
#include "game/frontend/rank/tier_views.h"
#include "game/meta/progression/model/seasons/season.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/widgets/display/timelines/timeline_manager.h"

namespace Messages {
inline constexpr QM::Message<> OnSetRankPointsImmediate{"OnSetRankPointsImmediate"};
inline constexpr QM::Message<int, int> OnShowRankPointsChangeImitation{"OnShowRankPointsChangeImitation"};  // from, to
inline constexpr QM::Message<std::string> OnFTUE_ShowInfoOverlayTierContent{"OnFTUE_ShowInfoOverlayTierContent"};
}  // namespace Messages

// The player's tier and rank points, and the way to the next reward or tier. After a match the points count from the
// old to the new value; only then do they, and a demotion, count as shown.
class RovorodInfoWidget : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<RovorodInfoWidget>& type);

    static bool ShouldDisplayTutorialTier();  // the ladder leads out of the training before its last lesson is over
    static void CountRankChangeAsShown();     // but for a promotion, which the tier screen shows

    bool IsReady() const { return m_isReady; }
    int DisplayedRankPoints() const { return m_displayedRankPoints; }
    int DisplayedRankPointsToNextTier() const;
    int DisplayedTier() const { return m_displayedTier; }
    int DisplayedNextTier() const;
    float ProgressToNextTier() const;
    std::string RewardProgressionLabel() const;
    float RewardProgressFloat() const;
    bool RewardReadyToClaim() const;
    std::string GetFormattedTierText() const;
    engine::Event<>& OnTierChanged() { return m_tierChangedEvent; }

    void OnWidgetClicked();
    void GoToSocialScreen();

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void Listen();

    void Display(int rankPoints, int heldTier);
    void DisplayTier(int tier);
    void RefreshUI();
    void RefreshRewardIcon();
    void SetRankPointsImmediate();
    void ShowRankPointsChange();
    void ShowRankPointsChangeImitation(int from, int to);
    void StartCount(int from, int to, engine::Ref<MetaAnimTimelineManager> timelines, const std::string& timelineId);
    engine::Routine AnimateRankPoints(int from, int to, engine::Ref<MetaAnimTimelineManager> timelines,
                                      std::string timelineId);
    void MarkChanged();

    void OnGotNewActiveSeason(const Season* /*season*/) { RefreshUI(); }
    void OnBackEndStateChange(BackEndState state);
    void OnShowTierContent(const std::string& text);

    engine::Ref<engine::SceneObject> m_panelRoot;
    engine::Ref<TierView> m_tierView;
    engine::Color m_tierProgressionTextColour;
    engine::Ref<engine::Image> m_rewardIcon;
    std::vector<engine::Ref<engine::Sprite>> m_rewardCardTypeSprites;  // by rarity
    float m_rankPointIncreaseAnimationTime = 1;
    engine::Event<> m_tierChangedEvent;
    engine::Ref<TweenerGroup> m_tierContentTweens;
    engine::Ref<engine::SceneObject> m_DEBUG_RealmSkipBtnsRoot;

    bool m_isReady = false;
    int m_displayedRankPoints = 0;
    int m_displayedTier = 0;
    engine::RoutineHandle m_tierPointAnimationRoutine;
    engine::Ref<engine::CanvasRaycaster> m_raycaster;
    QM::Listening m_listening;
};
