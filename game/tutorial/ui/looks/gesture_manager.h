#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/core/services/singleton.h"
#include "game/tutorial/model/data/tutorial_set.h"

// Shows by a hand how a card gets into the deck: it presses and holds, then it drags. The step ends when a card lands.
class FTUEGestureManager : public QM::Singleton<FTUEGestureManager> {
public:
    static void Describe(engine::TypeBuilder<FTUEGestureManager>& type);

    enum class FTUEGesture { Idle, TapAndDrag };
    friend const engine::EnumTable& EnumTableOf(FTUEGesture);

    void TriggerGesture(const std::string& gestureId, TutorialStep& step);  // a name of FTUEGesture; nothing for others
    void TriggerGesture(FTUEGesture gesture, TutorialStep& step);
    void BeginGesture(FTUEGesture gesture);
    static void PlayTimeline(const std::string& timelineId);
    static void StopTimeline(const std::string& timelineId);

    // Where the hands begin and end: over the object with that tag, if there is one.
    static constexpr const char* c_startMarker = "Arrow_Dynamic_Drag_Start";
    static constexpr const char* c_endMarker = "Arrow_Dynamic_Drag_End";
    static void PlaceMarker(const char* hintKey, const std::string& tagName, engine::Vec3 offset = {});

    // What a card is dragged by, and the tags on its way.
    static constexpr const char* c_dragTimeline = "FTUE_Squad_Drag_1";
    static constexpr const char* c_emptySlotTag = "SquadEmptySlot";
    static std::string InventoryTag(const std::string& unitId) { return "InventoryCard_" + unitId; }
    static std::string DeckTag(const std::string& unitId) { return "DeckCard_" + unitId; }

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;

private:
    enum class Phase { None, PressAndHold, Drag };

    void InitGesture();
    void CleanupGesture();
    void UpdateGesture();
    void OnCardDragged(const std::string& /*unitId*/) { m_phase = Phase::Drag; }
    void OnCardCancelled() { m_phase = Phase::PressAndHold; }
    void OnCardAdded(const std::string& cardId);

    FTUEGesture m_currentGesture = FTUEGesture::Idle;
    std::weak_ptr<TutorialStep> m_currentStep;
    Phase m_phase = Phase::None;
    Phase m_shownPhase = Phase::None;
    QM::Listening m_listening;
};
