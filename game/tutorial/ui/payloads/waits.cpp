/*
 * Runs the tutorial payloads that last over several frames, as one coroutine for each of the four
 * functions at the end. Such a function starts a named routine among what is on in the step's set
 * and doesn't wait for it. The routine waits for a message, a state or a stretch of time, and then
 * marks the step complete if that is the default. The listener structs turn a message into a flag
 * that the waiting routine polls, so a listener has to exist before anything may send its message.
 */
#include "game/tutorial/ui/payloads/waits.h"

#include <optional>

#include "engine/shown/views/camera.h"
#include "game/battleview/hud/hud.h"
#include "game/frontend/home/home_screen.h"
#include "game/frontend/home/reward_reveal.h"
#include "game/frontend/pages/messages.h"
#include "game/match/flow/match_messages.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/tutorial/ui/lessons/listeners.h"
#include "game/tutorial/ui/looks/animation_anchors.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/ui/tweens/paths/stitched_marker.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"

namespace {

// --- A card to play

constexpr const char* c_cardDragTimeline = "Drag_Battle_Card";

// Registers its own address, so it has to stay where it was made for as long as it listens. As a
// local of a coroutine it does, over all the frames of the wait.
struct CardUsedListener : QM::MessageTarget {
    CardUsedListener() { listening.To(Messages::OnPlayerUsedCard, this, &CardUsedListener::OnPlayerUsedCard); }
    void OnPlayerUsedCard(const std::string& /*cardType*/) { wasUsed = true; }

    bool wasUsed = false;
    QM::Listening listening;
};

// The hand's timeline. The battle, its cards and the hand each have a camera of their own: they meet on the screen.
class DraggingHand {
public:
    // The timeline is started here and nowhere else, so a copy of this object stands for the same
    // running hand and doesn't start it again. When no timelines are found, the other methods have
    // no effect.
    explicit DraggingHand(const HUDActionButton& card) : m_card(card), m_timelines(MetaAnimTimelines::Find("ftue")) {
        if (m_timelines) m_timelines->TriggerTimeline(c_cardDragTimeline);
    }
    void PointAt(const engine::Transform* anchor) const {
        const engine::Canvas* const cards = m_card ? engine::Canvas::Above(m_card->sceneObject()) : nullptr;
        if (cards) Place("FingerPointer_Battle_Card_Start", cards->WorldCamera(), m_card->transform());
        if (anchor) Place("FingerPointer_Battle_Card_End", BattleCameras::Get().GetMainCamera(), *anchor);
    }
    void Leave() const {
        if (m_timelines) m_timelines->CompleteTimeline(c_cardDragTimeline, true);
    }

private:
    void Place(const char* hintKey, const engine::Camera* camera, const engine::Transform& target) const {
        const StitchedMarker* const marker = StitchedHintRegistry::GetKeyValue(hintKey);
        if (!marker || !camera || !m_timelines) return;
        // The viewport runs from 0 to 1 whichever camera is asked, and is stretched here to the
        // timelines' rectangle. A target seen at {0.25, 0.5} on a rectangle of 1920 by 1080 puts
        // the marker at {480, 540}.
        const engine::Vec3 seen = camera->WorldToViewport(target.Position());
        const engine::Rect screen = engine::RectTransform::Of(m_timelines->sceneObject())->GetRect();
        engine::RectTransform::Of(marker->sceneObject())
            ->SetAnchoredPosition({seen.x * screen.width, seen.y * screen.height});
    }

    engine::Ref<const HUDActionButton> m_card;
    engine::Ref<MetaAnimTimelineManager> m_timelines;
};

// The first of them that the player holds: not everybody has taken the lesson's own card along.
const HUDActionButton* FirstInHand(const std::vector<std::string>& unitIds) {
    // The order of the list is the order of preference. Null also stands for a HUD that isn't
    // there yet, and the caller asks again in the next frame.
    for (const std::string& unitId : unitIds) {
        const HUDActionButton* const card = HUD::Instance() ? HUD::Instance()->GetButtonForUnit(unitId) : nullptr;
        if (card) return card;
    }
    return nullptr;
}

engine::Routine HighlightUnit(TutorialStep& step) {
    const std::vector<std::string> unitIds = PayloadText::List(step);
    const CardUsedListener card;
    std::optional<DraggingHand> hand;
    // With none of the units in hand no pointer appears, but playing a card still ends the wait.
    while (!card.wasUsed) {
        const HUDActionButton* const button = hand ? nullptr : FirstInHand(unitIds);  // it may still be on its way
        if (button) {
            hand.emplace(*button);
            // The callback holds a copy of the hand, so it still works when this routine and its
            // locals are gone.
            step.SwitchOn("dragging hand", [hand = *hand] { hand.Leave(); });
        }
        const engine::Ref<FTUE_HUDAnimationAnchors> anchors = FTUE_HUDAnimationAnchors::Instance();
        // Placed anew in each frame, since the card, the anchor and the cameras may move. Without
        // an anchor only the start marker is placed.
        if (hand && anchors) hand->PointAt(anchors->GetAnimationAnchor(PayloadText::Of(step, 1)));
        co_await engine::NextFrame{};
    }
    step.ContainingSet().WhatIsOn().TakeBack("dragging hand");
    step.MarkStepCompleteIfDefault();
}

// --- New cards

engine::Routine EquipNewCards(TutorialStep& step, std::vector<std::string> unitIds) {
    for (const std::string& unitId : unitIds) {
        // Cards are awaited in the order of the list, so one that isn't owned yet holds up those
        // behind it.
        co_await engine::Until([&unitId] { return PlayerManager::Player().IsUnitOwned(unitId); });
        // Fetched again after each wait, as another deck may be the equipped one by then.
        DeckData& deck = PlayerManager::Player().EquippedDeck();
        if (!deck.IsCardEquipped(unitId)) deck.ReplaceCard({}, unitId, false);
    }
    const DecksSavedListener decks;
    const DeckData& deck = PlayerManager::Player().EquippedDeck();
    // Read before the broadcast, so that nothing the broadcast sets off can change the answer. The
    // listener above is also made first, to catch a save that is reported at once. A deck without
    // changes may bring no save, and waiting for one might never end.
    const bool hasNews = deck.IsDirty();
    deck.BroadcastDeckChanged(DeckData::Source::Client);
    if (hasNews) co_await engine::Until([&decks] { return decks.areSaved; });
    step.MarkStepCompleteIfDefault();
}

// --- Rewards

engine::Routine WaitForChest(TutorialStep& step) {
    const VictoryRewardsSlot* const slot = PlayerManager::Player().EarliestIncompleteVictoryRewardsSlot();
    // Only a slot whose progress has reached 1 is waited for: at 0.99, or with no slot, the step
    // completes right away.
    if (slot && slot->newProgress >= 1) co_await engine::Seconds{PayloadText::Seconds(PayloadText::Of(step))};
    step.MarkStepCompleteIfDefault();
}

struct RewardRevealListener : QM::MessageTarget {
    RewardRevealListener() {
        listening.To(Messages::OnResultsDisplayOnHomeScreen, this, &RewardRevealListener::RewardRevealConcluded);
    }
    // Once set, the flag stays set, even if another display starts later.
    void RewardRevealConcluded(bool resultsDisplayStarted) { isConcluded |= !resultsDisplayStarted; }

    bool isConcluded = false;
    QM::Listening listening;
};
engine::Routine WaitForReveal(TutorialStep& step) {
    constexpr int c_mostWaits = 200;
    RewardRevealListener reveal;
    // A reveal that is already over may send no further message, so the present state is the
    // starting value. The reward states are asked only when the home screen is at rest.
    reveal.isConcluded = HomeScreen::IsAtRest() &&
                         FrontEndRewardFSM::Instance()->State() == FrontEndRewardFSM::RewardRevealStates::NoRewards;
    // At most 200 waits of 0.1 seconds, roughly 20 seconds in all. After that the step completes
    // even if no message came.
    for (int waits = 0; waits < c_mostWaits && !reveal.isConcluded; ++waits) co_await engine::Seconds{0.1f};
    step.MarkStepCompleteIfDefault();
}

}  // namespace

void HighlightUnitAndWaitForPlayer(TutorialsManager& manager, TutorialStep& step) {
    step.ContainingSet().WhatIsOn().Run("awaited card", manager, HighlightUnit(step));
}
void AutoEquipNewCards(TutorialsManager& manager, TutorialStep& step) {
    // The routine takes the list by value, because it goes on after this call has returned.
    step.ContainingSet().WhatIsOn().Run("new cards", manager, EquipNewCards(step, PayloadText::List(step)));
}
void WaitForVictoryChestAnimation(TutorialsManager& manager, TutorialStep& step) {
    step.ContainingSet().WhatIsOn().Run("victory chest", manager, WaitForChest(step));
}
void WaitForRewardRevealConclusion(TutorialsManager& manager, TutorialStep& step) {
    step.ContainingSet().WhatIsOn().Run("reward reveal", manager, WaitForReveal(step));
}
