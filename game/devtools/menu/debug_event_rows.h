/*
 * Two components that fill the rows of the timed event debug list, one for an event and one for a
 * player's entry. DebugEventsUI copies a template of each, sets the copy active and then hands it
 * its event or record through Popuplate or Populate. A row keeps what it was given, because the
 * UI_Request methods take no argument and have only the row itself to tell them what they concern.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "game/core/components/cached_component.h"
#include "game/meta/events/model/data/player_event_record.h"
#include "game/meta/events/ui/themes/theme_parts.h"
#include "game/meta/store/ui/tiles/store_item_tile.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/cost.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// An event, with all that is known of it, and a button that enters it.
class DebugUITimedEventInstance : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<DebugUITimedEventInstance>& type);

    // Called once on each new copy, after the copy was set active, so the row can be active for a
    // moment with no event in it.
    void Popuplate(const TimedEventInstancePtr& instance);
    void UI_RequestEnroll();

private:
    void ShowEnrolling(bool isRunning);
    void ShowCollection();

    engine::Ref<engine::SceneObject> m_root;
    engine::Ref<UIText> m_idText, m_endedText, m_status;
    engine::Ref<FrontEndTimer> m_endTimer;
    engine::Ref<UIButton_Cor> m_enrollButton;
    engine::Ref<engine::Image> m_stateBackground;
    engine::Color m_bgColRunning, m_bgColEntered, m_bgColElse;
    std::vector<engine::Ref<GenericEventUIImage>> m_genericEventImages;
    engine::Ref<engine::SceneObject> m_shardCollectionRoot;
    engine::Ref<engine::Image> m_currencyImage;
    engine::Ref<JaggedListTile_StoreItem> m_linkedVirtualGoodTile;

    TimedEventInstancePtr m_displayedInstance;
    UICostPtr m_displayedEntryCost;  // none: it is free
};

// One of the player's entries.
class UITimedEventParticipation : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<UITimedEventParticipation>& type);

    // The row is not filled a second time by DebugEventsUI: a changed entry leads to new rows for
    // the whole list.
    void Populate(const PlayerEventRecordPtr& record);
    void UI_RequestClaimLadderRewards();
    void UI_RequestFinalize();

private:
    void ShowLadder();
    void ShowState(bool hasPendingRewards);

    engine::Ref<engine::SceneObject> m_root;
    engine::Ref<UIText> m_idText, m_endedText, m_statusText;
    engine::Ref<FrontEndTimer> m_endTimer;
    engine::Ref<UIButton_Cor> m_claimLadderRewardsButton;
    engine::Ref<engine::Image> m_stateBackground;
    engine::Color m_bgColToClaim, m_bgColAborted, m_bgColElse;
    engine::Ref<engine::SceneObject> m_battleLadderStuff;
    engine::Ref<UIText> m_battleLadderStatusText;

    // Starts at -1, which no index counted from zero can equal, so an unfilled row points at no
    // reward.
    int m_rewardClaimIdx = -1;
    PlayerEventRecordPtr m_displayedRecord;
};
