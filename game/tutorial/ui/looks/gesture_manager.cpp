/*
 * Plays the hand that shows how a card is dragged into the deck. TriggerGesture remembers the step
 * and begins the gesture; deck messages then change m_phase, and OnUpdate swaps the timelines when
 * that differs from m_shownPhase. A card that is added brings back Idle and completes the step.
 * Markers, tags and the timeline manager are looked up at each use, and one that is not found is
 * passed over.
 */
#include "game/tutorial/ui/looks/gesture_manager.h"

#include "game/frontend/deck/deck_screen.h"
#include "game/player/model/player_manager.h"
#include "game/ui/text/tag.h"
#include "game/ui/tweens/paths/stitched_marker.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"

namespace {

constexpr const char* c_target = "FTUE_Squad_Target_Placement";
constexpr const char* c_hold = "FTUE_Squad_Tap_Hold_1";

// From the first spare card to the free place, or to the last card that one could take the place of.
void PlaceMarkers() {
    const PlayerData& player = PlayerManager::Player();
    const std::vector<std::string> spare = player.GetOwnedUnits(&player.EquippedDeck(), CardSortMode::Tier);
    if (!spare.empty())
        FTUEGestureManager::PlaceMarker(FTUEGestureManager::c_startMarker,
                                        FTUEGestureManager::InventoryTag(spare.front()));
    const std::vector<std::string>& equipped = player.EquippedDeck().UnitIds();
    // An empty deck counts as having room even when no empty slot is found, which also keeps
    // back() from being called on an empty list.
    const bool hasRoom = UITag::Find(FTUEGestureManager::c_emptySlotTag) || equipped.empty();
    FTUEGestureManager::PlaceMarker(
        FTUEGestureManager::c_endMarker,
        hasRoom ? FTUEGestureManager::c_emptySlotTag : FTUEGestureManager::DeckTag(equipped.back()));
}

}  // namespace

const engine::EnumTable& EnumTableOf(FTUEGestureManager::FTUEGesture) {
    static constexpr engine::EnumMember members[] = {{"Idle", 0}, {"TapAndDrag", 1}};
    static constexpr engine::EnumTable table{"FTUEGestureManager.FTUEGesture", members};
    return table;
}

void FTUEGestureManager::Describe(engine::TypeBuilder<FTUEGestureManager>& type) {
    type.Class<Singleton>("FTUEGestureManager");
}

void FTUEGestureManager::PlayTimeline(const std::string& timelineId) {
    if (MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find("ftue"))
        timelines->TriggerTimeline(timelineId);
}
void FTUEGestureManager::StopTimeline(const std::string& timelineId) {
    if (MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find("ftue"))
        timelines->CompleteTimeline(timelineId, false);
}

void FTUEGestureManager::PlaceMarker(const char* hintKey, const std::string& tagName, engine::Vec3 offset) {
    StitchedMarker* const marker = StitchedHintRegistry::GetKeyValue(hintKey);
    const UITag* const tag = UITag::Find(tagName);
    // Without a marker or a tag nothing is touched: a marker placed earlier stays where it was.
    if (!marker || !tag) return;
    marker->sceneObject().SetActive(true);
    const engine::Vec2 hint = tag->HintOffset();
    marker->transform().SetPosition(tag->transform().Position() + engine::Vec3{hint.x, hint.y, 0} + offset);
}

void FTUEGestureManager::TriggerGesture(const std::string& gestureId, TutorialStep& step) {
    m_currentStep = step.ThisRun();
    if (const auto gesture = engine::EnumFromName<FTUEGesture>(gestureId)) TriggerGesture(*gesture, step);
}
void FTUEGestureManager::TriggerGesture(FTUEGesture gesture, TutorialStep& step) {
    m_currentStep = step.ThisRun();
    step.SwitchOn("gesture", [this] { BeginGesture(FTUEGesture::Idle); });
    BeginGesture(gesture);
}
void FTUEGestureManager::BeginGesture(FTUEGesture gesture) {
    // The same gesture again restarts no timeline and moves no marker; a repeated trigger only
    // changes the step that is remembered.
    if (gesture == m_currentGesture) return;
    // The order matters: the cleanup reads the old gesture from m_currentGesture, the init reads
    // the new one. With m_shownPhase at None, the next OnUpdate sees a difference and plays the
    // hold timeline.
    CleanupGesture();
    m_shownPhase = Phase::None;
    m_currentGesture = gesture;
    InitGesture();
    m_phase = Phase::PressAndHold;
}

void FTUEGestureManager::InitGesture() {
    if (m_currentGesture != FTUEGesture::TapAndDrag) return;
    PlaceMarkers();
    PlayTimeline(c_target);
    m_listening.To(Messages::OnDeckScreenCardDragged, this, &FTUEGestureManager::OnCardDragged);
    m_listening.To(Messages::OnDeckScreenCardCancelled, this, &FTUEGestureManager::OnCardCancelled);
    m_listening.To(Messages::OnDeckScreenCardAdded, this, &FTUEGestureManager::OnCardAdded);
}
void FTUEGestureManager::CleanupGesture() {
    // Stopped before the test, so no deck message is heard while Idle.
    m_listening.Stop();
    if (m_currentGesture != FTUEGesture::TapAndDrag) return;
    // Both phase timelines are completed, whichever of them is playing.
    for (const char* const timeline : {c_hold, c_dragTimeline, c_target}) StopTimeline(timeline);
}

void FTUEGestureManager::OnUpdate() {
    // Changes between two updates count by their result: a drag that begins and is cancelled in
    // between swaps nothing.
    if (m_currentGesture == FTUEGesture::TapAndDrag && m_phase != m_shownPhase) UpdateGesture();
}
void FTUEGestureManager::UpdateGesture() {
    const bool drags = m_phase == Phase::Drag;
    StopTimeline(drags ? c_hold : c_dragTimeline);
    PlayTimeline(drags ? c_dragTimeline : c_hold);
    m_shownPhase = m_phase;
}

void FTUEGestureManager::OnCardAdded(const std::string& /*cardId*/) {
    // The step is held weakly and may be gone by now; the lock keeps it alive until it is marked.
    // Idle comes first, so that a gesture begun by completing the step is not ended again here.
    const std::shared_ptr<TutorialStep> step = m_currentStep.lock();
    BeginGesture(FTUEGesture::Idle);
    if (step) step->MarkStepComplete(false);
}
