// The lessons of FTUE_EventDispatcher on the deck page, where the player edits the deck and upgrades a card. Only what
// they point at takes presses.
#include "engine/base/letter_case.h"
#include "engine/time/clock.h"
#include "game/core/services/module_log.h"
#include "game/core/text/text.h"
#include "game/frontend/deck/card.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/online/requests/properties/unit_upgrade_settings.h"
#include "game/player/model/player_manager.h"
#include "game/player/ui/levels/upgrade_dialog.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/lessons/event_dispatcher.h"
#include "game/tutorial/ui/lessons/listeners.h"
#include "game/tutorial/ui/looks/dimmed_page.h"
#include "game/tutorial/ui/looks/gesture_manager.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/tag.h"

namespace {

// Sent by the lessons that add or replace a card, once the deck has changed as asked. A step whose
// goal is already met at the start, or that is given up, ends without it.
constexpr const char* c_lessonComplete = "CurrentSquadTutorialComplete";
constexpr const char* c_dragTimeline = FTUEGestureManager::c_dragTimeline;
constexpr auto DeckTag = FTUEGestureManager::DeckTag;
constexpr auto InventoryTag = FTUEGestureManager::InventoryTag;

// The restrictions are set tag by tag but lifted together, so one entry named "tags" is enough for
// however many there are.
void RestrictInputTo(TutorialStep& step, const std::vector<std::string>& tags) {
    for (const std::string& tag : tags) PointerInputModule_QM::RestrictInputToTag(tag);
    step.ContainingSet().WhatIsOn().Add("tags", &PointerInputModule_QM::ClearTagInputRestrictions);
}
// It first shows when a card is held.
engine::Routine LockDoneButton(TutorialStep& step) {
    const auto find = [] { return UITag::Find(FTUE_EventDispatcher::c_deckDoneButtonTag); };
    // The button may not exist yet, so this waits for its tag before it looks for the component.
    co_await engine::Until([&] { return find() != nullptr; });
    const engine::Ref<UIButton_Base> done = find()->GetComponent<UIButton_Base>();
    if (!done) co_return;
    done->SetInteractable(false);
    // The undo may run after the page and its button are gone, which is why it looks at the
    // reference again.
    step.ContainingSet().WhatIsOn().Add("done button", [done] {
        if (done) done->SetInteractable(true);
    });
}
// Nothing leads away from the deck: all that would lead back is locked.
void KeepEditing(FTUE_EventDispatcher& dispatcher, TutorialStep& step) {
    DeckScreen::SetBlockUnitDetails(true);
    step.ContainingSet().WhatIsOn().Add("unit details", [] { DeckScreen::SetBlockUnitDetails(false); });
    // Runs beside the lesson, not within it: the button may appear only after a hold, and the
    // lesson has to go on to ask for that hold.
    step.ContainingSet().WhatIsOn().Run("done button", dispatcher, LockDoneButton(step));
}
// The names must match those given to Add and Run above and below. Not each lesson uses all of
// them, and GiveUp can come here before anything is switched on, so a name that isn't in the list
// has to be harmless. "deck lesson" is left out, because the routine that calls this is still
// running under that name.
void TakeBackAll(TutorialStep& step) {
    for (const char* const name :
         {"dragging hand", "tooltip", "dimmed page", "tags", "deck switches", "done button", "unit details"})
        step.ContainingSet().WhatIsOn().TakeBack(name);
    // Highlights have no entry of their own in the list, so they are cleared by type. This takes
    // all highlights of both types, not just those of this step.
    for (const HighlightType type : {HighlightType::Tap, HighlightType::Pulse})
        FTUE_ButtonHighlightManager::Instance()->ClearAllHighlightActions(type);
}
// A lesson that can't be taught, or no longer, is over.
void GiveUp(TutorialStep& step, const std::string& why) {
    // Cleans up before the step is marked, so that whatever reacts to its end finds the input
    // restrictions already lifted.
    QM::ModuleLog::Get("Tutorial").Warning(step.Name() + " in " + step.ContainingSet().ShortName() + ": " + why);
    TakeBackAll(step);
    step.MarkStepCompleteIfDefault();
}

constexpr const char* c_anywhere = "STR_FTUE_SQUAD_DRAG_TO_SQUAD";

// The line that names the one place that takes the card: "STR_FTUE_SQUAD_DRAG_TO_SWAVE".
std::string LineAbout(const std::string& unitToReplace) {
    const std::string line = "STR_FTUE_SQUAD_DRAG_TO_" + engine::UpperCase(unitToReplace);
    // A unit without a text of its own, or with an empty one, gets the general line, so the
    // tooltip never shows a bare key.
    return QM::Text::ExistsAndHasValue(line) ? line : c_anywhere;
}
// The screen and the squad panel each have this setting and must agree, so both are changed here.
// An empty optional lifts the limit in both.
void SetOnlyTarget(const std::optional<std::string>& unitId) {
    DeckScreen::SetEnforceReplaceId(unitId);
    DeckSquadPanel::SetEnforceReplaceId(unitId);
}

// Says first to press and hold the card, and shows where to once it is held.
class DragGuide {
public:
    DragGuide(FTUE_EventDispatcher& dispatcher, TutorialStep& step, std::string cardTag, std::string targetTag,
              std::string whereTo = c_anywhere)
        : m_dispatcher(dispatcher),
          m_step(step),
          m_cardTag(std::move(cardTag)),
          m_targetTag(std::move(targetTag)),
          m_whereTo(std::move(whereTo)) {
        // Both undos are in the list before the first hint is shown. They don't capture the guide,
        // which is a local of the lesson's routine and may be gone when they run.
        step.ContainingSet().WhatIsOn().Add("tooltip", [] { Messaging::Dispatch(Messages::OnFTUE_HideTooltip); });
        step.ContainingSet().WhatIsOn().Add("dragging hand",
                                            [&dispatcher] { dispatcher.StopTimeline(c_dragTimeline); });
        AskToHold();
    }
    // True from the moment the card is held until the next Follow, which sets m_isDragging.
    // ReplaceUnit uses that gap to delay the hint.
    bool IsDragBeginning() const { return !m_isDragging && IsHeld(); }
    // Called once a frame by the lesson's loop. It moves between two states, asking to hold and
    // asking to drag, and does nothing while the deck screen has no active card.
    void Follow(bool beginsAnew) {
        const FrontEndCard* const card = ActiveCard();
        if (!card) return;
        // A drag that ended with the card back at rest starts over with the request to hold. In
        // states that are neither at rest nor held, the present hint stays.
        if (beginsAnew || (m_isDragging && card->CardState() == CardState::Normal)) {
            m_dispatcher.StopTimeline(c_dragTimeline);
            AskToHold();
        } else if (IsHeld()) {
            // The drag hint starts once per hold, on the first frame that sees it. The start
            // marker is placed on each frame, and at the card really held, which needn't be the
            // highlighted one.
            if (!std::exchange(m_isDragging, true)) AskToDrag();
            FTUEGestureManager::PlaceMarker(FTUEGestureManager::c_startMarker, InventoryTag(card->UnitId()));
        }
    }

private:
    static const FrontEndCard* ActiveCard() {
        const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
        const DeckScreen* const deck = screens ? screens->GetLoadedScreenByType<DeckScreen>() : nullptr;
        return deck ? deck->ActiveCard() : nullptr;
    }
    static bool IsHeld() { return ActiveCard() && ActiveCard()->CardState() == CardState::ActiveDraggable; }

    void AskToHold() {
        Messaging::Dispatch(Messages::OnFTUE_ShowTooltip, "STR_FTUE_SQUAD_PRESS_AND_HOLD");
        FTUE_ButtonHighlightManager::Instance()->ClearAllHighlightActions(HighlightType::Pulse);
        // With no callback and no default completion, a tap on the card doesn't end the step. Only
        // the change of the deck does, which the lesson's loop checks.
        m_dispatcher.HighlightButtonTap(m_step, {m_cardTag}, {}, false, false);
        m_isDragging = false;
    }
    void AskToDrag() {
        m_step.ContainingSet().WhatIsOn().TakeBack("dimmed page");  // or its place in the deck is hard to see
        m_dispatcher.PlayTimeline(c_dragTimeline);
        FTUEGestureManager::PlaceMarker(FTUEGestureManager::c_endMarker, m_targetTag, {0, -1, 0});
        // The tap highlight asks for the hold that has just begun, so it gives way to the drag
        // timeline.
        FTUE_ButtonHighlightManager::Instance()->ClearAllHighlightActions(HighlightType::Tap);
        Messaging::Dispatch(Messages::OnFTUE_ShowTooltip, m_whereTo);
    }

    FTUE_EventDispatcher& m_dispatcher;
    TutorialStep& m_step;
    const std::string m_cardTag, m_targetTag, m_whereTo;
    bool m_isDragging = false;
};

}  // namespace

// All of the page is dimmed but the cards with these tags.
void FTUE_EventDispatcher::DimAllBut(TutorialStep& step, const std::vector<std::string>& tags) {
    // The list must not be empty: the first tag decides under which parent the dimming layer is
    // placed.
    const UITag* const first = UITag::Find(tags.front());
    // Without the first card or one of the templates the page simply stays bright. The lesson goes
    // on, as the input restrictions don't depend on the dimming.
    if (!first || !m_backgroundFadeTemplate || !m_frontEndCardMaskCutout) return;
    engine::SceneObject& page = engine::Instantiate(*m_backgroundFadeTemplate, first->sceneObject().Parent());
    // Holds everything the undo has to destroy. With three tags of which two are on the page, that
    // is the layer and two cutouts.
    std::vector<engine::Ref<engine::SceneObject>> made{&page};
    std::vector<engine::Ref<engine::RectTransform>> cutouts;
    for (const std::string& name : tags) {
        const UITag* const tag = UITag::Find(name);
        if (!tag) continue;
        made.emplace_back(engine::Instantiate(*m_frontEndCardMaskCutout, &tag->sceneObject()));
        cutouts.emplace_back(engine::RectTransform::Of(*made.back()));
    }
    if (auto* const dimmed = page.GetComponentBelow<DimmedPage>()) dimmed->LeaveOpen(std::move(cutouts));
    step.ContainingSet().WhatIsOn().Add("dimmed page", [made] {
        for (const engine::Ref<engine::SceneObject>& layer : made) engine::Destroy(layer.Get());
    });
}

// --- A card more

void FTUE_EventDispatcher::ShowAddUnitTutorial(TutorialStep& step, const std::string& requiredCards) {
    // A text that isn't a whole number counts as 0. Any deck has that many cards, so the step then
    // ends at once.
    Run(step, "deck lesson", AddUnits(step, PayloadText::Whole(requiredCards).value_or(0)));
}
engine::Routine FTUE_EventDispatcher::AddUnits(TutorialStep& step, int requiredCards) {
    const auto hasEnough = [&] {
        return std::ssize(PlayerManager::Player().EquippedDeck().UnitIds()) >= requiredCards;
    };
    const auto spareCards = [] {
        const PlayerData& player = PlayerManager::Player();
        return player.GetOwnedUnits(&player.EquippedDeck(), CardSortMode::Tier);
    };
    if (hasEnough()) co_return step.MarkStepCompleteIfDefault();
    const std::vector<std::string> candidates = spareCards();
    if (candidates.empty()) co_return GiveUp(step, "there is no card to add");

    std::vector<std::string> tags;
    std::ranges::transform(candidates, std::back_inserter(tags), InventoryTag);
    // Set before the wait, so that presses elsewhere are already shut out while the card is still
    // to appear.
    RestrictInputTo(step, tags);
    co_await engine::Until([&tags] { return UITag::Find(tags.front()) != nullptr; });
    DimAllBut(step, tags);
    // Swapping one card for another would leave the size of the deck as it was, and that size is
    // what hasEnough counts.
    DeckScreen::SetDisableReplacement(true);
    step.ContainingSet().WhatIsOn().Add("deck switches", [] { DeckScreen::SetDisableReplacement(false); });
    KeepEditing(*this, step);

    DragGuide guide(*this, step, tags.front(), FTUEGestureManager::c_emptySlotTag);
    std::size_t spare = candidates.size();
    while (!hasEnough()) {
        // A change in the number of spare cards shows that one was moved. With 6 cards of 8
        // required and 3 spare, the first added card gives before = 3 and spare = 2, so the guide
        // begins anew. The second makes 8, and the loop ends before it counts again.
        const std::size_t before = std::exchange(spare, spareCards().size());
        if (spare == 0) co_return GiveUp(step, "there is no card left to add");
        guide.Follow(spare != before);
        co_await engine::NextFrame{};
    }
    TakeBackAll(step);
    step.MarkStepCompleteIfDefault();
    SendTutorialMessage(c_lessonComplete);
}

// --- A card for another

void FTUE_EventDispatcher::ShowReplaceUnitTutorial(TutorialStep& step, const std::string& unitToEquip,
                                                   const std::string& unitToReplace, bool enforceReplacement) {
    Run(step, "deck lesson", ReplaceUnit(step, unitToEquip, unitToReplace, enforceReplacement));
}
// The ids are taken by value because the routine goes on after ShowReplaceUnitTutorial has
// returned. The step is a reference and has to outlive the routine.
engine::Routine FTUE_EventDispatcher::ReplaceUnit(TutorialStep& step, std::string unitToEquip,
                                                  std::string unitToReplace, bool enforces) {
    constexpr float c_secondsBeforeHint = 0.25f;
    const auto isEquipped = [&] { return PlayerManager::Player().IsCardEquipped(unitToEquip); };
    if (isEquipped()) co_return step.MarkStepCompleteIfDefault();
    // Both cards must be owned, even when the replacement isn't enforced.
    for (const std::string& unitId : {unitToEquip, unitToReplace}) {
        if (!PlayerManager::Player().IsUnitOwned(unitId)) co_return GiveUp(step, unitId + " is not owned");
    }
    // Without this check the wait below would look for a deck tag of a card that isn't in the
    // deck.
    if (enforces && !PlayerManager::Player().IsCardEquipped(unitToReplace))
        co_return GiveUp(step, unitToReplace + " is not in the deck");
    // When any card may go, the first of the deck merely gives the hand a place to point at. This
    // needs a deck with at least one card.
    const std::string target = enforces ? unitToReplace : PlayerManager::Player().EquippedDeck().UnitIds().front();
    const std::vector<std::string> tags{InventoryTag(unitToEquip), DeckTag(target)};
    RestrictInputTo(step, tags);
    co_await engine::Until([&tags] { return UITag::Find(tags[0]) && UITag::Find(tags[1]); });

    // The card to be replaced stays bright only when it is the one allowed target.
    DimAllBut(step, enforces ? tags : std::vector{tags[0]});
    // The reverse of AddUnits: here the swap is the goal, so it is allowed whatever was set
    // before.
    DeckScreen::SetDisableReplacement(false);
    SetOnlyTarget(enforces ? std::optional(unitToReplace) : std::nullopt);
    step.ContainingSet().WhatIsOn().Add("deck switches", [] { SetOnlyTarget(std::nullopt); });
    KeepEditing(*this, step);

    DragGuide guide(*this, step, tags[0], tags[1], enforces ? LineAbout(unitToReplace) : c_anywhere);
    while (!isEquipped()) {
        // Holds back the drag hint for a quarter of a second. Follow then reads the card's state
        // afresh, so a card let go after 0.1 seconds brings no drag hint and the request to hold
        // stays.
        if (guide.IsDragBeginning()) co_await engine::Seconds{c_secondsBeforeHint};
        guide.Follow(false);
        co_await engine::NextFrame{};
    }
    TakeBackAll(step);
    step.MarkStepCompleteIfDefault();
    SendTutorialMessage(c_lessonComplete);
}

// --- A better card

namespace {

// Both prices must be met, the cards as well as the soft currency. If 10 cards are asked for, 10
// are enough and 9 are not.
bool CanUpgrade(const std::string& unitId) {
    const PlayerData& player = PlayerManager::Player();
    const PlayerData::InventoryItem card = player.GetUnitOrDefault(unitId);
    const UnitUpgradeSettings& prices = UnitUpgradeSettings::Current();
    return card.levelProgress >= prices.GetLevelUpgradeCardCost(card) &&
           player.CanAfford(CurrencyType::softCurrency, prices.GetLevelUpgradeCurrencyCost(card));
}
int LevelOf(const std::string& unitId) {
    return PlayerManager::Player().GetUnitOrDefault(unitId).level;
}

// Notes that an upgrade was answered, not whether it succeeded or for which unit. UpgradeUnit
// compares levels to learn that.
struct UpgradeListener : QM::MessageTarget {
    UpgradeListener() { listening.To(Messages::OnUpgradeComplete, this, &UpgradeListener::OnComplete); }
    void OnComplete(UpgradeMethod /*method*/) { isAnswered = true; }

    bool isAnswered = false;
    QM::Listening listening;
};

}  // namespace

void FTUE_EventDispatcher::ShowUpgradeUnitLevelTutorial(TutorialStep& step, const std::string& unitId,
                                                        int targetLevel) {
    // Nothing to teach: the step ends quietly, without the warning that GiveUp would log.
    if (!PlayerManager::Player().IsUnitOwned(unitId) || LevelOf(unitId) >= targetLevel)
        return step.MarkStepCompleteIfDefault();
    Run(step, "deck lesson", UpgradeUnit(step, unitId));
}
engine::Routine FTUE_EventDispatcher::UpgradeUnit(TutorialStep& step, std::string unitId) {
    constexpr double c_longestSearch = 1;
    constexpr double c_shortestUpgrade = 1.5;
    // From the dialog's button back to the card: the first that is in sight has the hand, also after a step back.
    const std::string cardTag = PlayerManager::Player().IsCardEquipped(unitId) ? DeckTag(unitId) : InventoryTag(unitId);
    const std::string detailsTag = "UnitDetailsUpgradeLevel";
    const std::vector<std::string> tags{"UpgradeUnit", detailsTag, cardTag};
    if (!CanUpgrade(unitId)) co_return GiveUp(step, unitId + " can't be paid for");
    // The search for the card lasts one second at most, by a clock that doesn't follow the game's
    // time scale.
    const double begin = engine::Clock::SinceStartUnscaled();
    co_await engine::Until(
        [&] { return UITag::Find(cardTag) || engine::Clock::SinceStartUnscaled() > begin + c_longestSearch; });
    // The wait ends for either of two reasons, so the tag is looked up again to tell them apart.
    if (!UITag::Find(cardTag)) co_return GiveUp(step, "there is no " + cardTag);

    // Kept from before the upgrade, so that isRefused has something to compare with.
    const int levelBefore = LevelOf(unitId);
    const UpgradeListener upgrade;
    DimAllBut(step, {cardTag});
    RestrictInputTo(step, tags);
    // Shared with the callback, which the highlight may keep longer than this routine lives. Since
    // a callback is given, the press itself doesn't end the step.
    const auto isTapped = std::make_shared<bool>(false);
    HighlightButtonTap(
        step, tags, [isTapped](FTUE_ButtonHighlight&) { *isTapped = true; }, false, false);
    // Each wait from here on also ends when the upgrade is answered, so a button that is gone or
    // was never seen can't hold up the lesson.
    co_await engine::Until([&] { return UITag::Find(detailsTag) || upgrade.isAnswered; });
    step.ContainingSet().WhatIsOn().TakeBack("dimmed page");
    co_await engine::Until([&] { return UITag::Find(tags.front()) || upgrade.isAnswered; });
    const DecksSavedListener decks;  // an earlier edit doesn't count
    // Without a network a tap isn't counted.
    co_await engine::Until([&] { return *isTapped || upgrade.isAnswered; });

    const double tapped = engine::Clock::SinceStartPrecise();
    // An answer that leaves the level as it was means there is no new deck to wait for. From level
    // 3, an answer at 3 is a refusal, while one at 4 goes on waiting for the save.
    const auto isRefused = [&] { return upgrade.isAnswered && LevelOf(unitId) == levelBefore; };
    co_await engine::Until([&] { return decks.areSaved || decks.isGivenUp || isRefused(); });
    // Keeps the page locked for at least 1.5 seconds after the tap. Tapped at 10.0 and saved at
    // 10.4, 1.1 seconds are left; saved at 12.0, the result is negative and there is no wait.
    const double left = tapped + c_shortestUpgrade - engine::Clock::SinceStartPrecise();
    if (left > 0) co_await engine::Seconds{static_cast<float>(left)};
    TakeBackAll(step);
    step.MarkStepCompleteIfDefault();
}
