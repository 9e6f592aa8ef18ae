// Payloads that act on the menus: what may be touched there, and what lies over them.
#include "game/core/text/text.h"
#include "game/frontend/deck/deck_screen.h"
#include "game/frontend/pages/carousel_screen.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/screens/matchmaking_panel.h"
#include "game/player/model/player_manager.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/tutorial/ui/engine/tutorials_manager.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/tutorial/ui/payloads/waits.h"
#include "game/widgets/dialogs/account_dialogs.h"

namespace {

SwitchedOn& WhatIsOn(const TutorialStep& step) {
    return step.ContainingSet().WhatIsOn();
}

// --- The pages

void UnlockCarousel(TutorialsManager& manager, TutorialStep&) {
    // Without a shared overlay there is nothing to unlock. The manager stands for the holder of
    // the lock, so it must be the one that LockCarousel passed.
    if (CarouselOverlay* const carousel = CorvaneCarouselScreen::SharedOverlay())
        carousel->ClearMainCarouselLock(manager);
}
void LockCarousel(TutorialsManager& manager, TutorialStep& step) {
    if (CarouselOverlay* const carousel = CorvaneCarouselScreen::SharedOverlay())
        carousel->SetMainCarouselLock(manager);
    // Filed even if no overlay was there to lock, as the undo looks for it anew. It refers to the
    // manager and the step, which must outlive the record.
    WhatIsOn(step).Add("locked carousel", [&manager, &step] { UnlockCarousel(manager, step); });
}

void UnlockPage(const std::string& name) {
    // The page is looked up by name each time rather than kept, so an undo that runs late does
    // nothing if the page is gone.
    if (CorvaneCarouselScreen* const page = CorvaneCarouselScreen::GetScreen(name)) page->EnableScreen();
}
void LockScreen(TutorialsManager&, TutorialStep& step) {
    const std::string& name = PayloadText::Of(step);
    CorvaneCarouselScreen* const page = CorvaneCarouselScreen::GetScreen(name);
    // An unknown page leaves nothing on file, so there is no undo for a lock that was never set.
    if (!page) return;
    page->DisableScreen(QM::Text::Get("STR_LOCKED_FTUE"), {});
    // LockStore files its lists under the same prefix, so within a set a page and a list must not
    // share a name.
    WhatIsOn(step).Add("locked " + name, [name] { UnlockPage(name); });
}
void UnlockScreen(TutorialsManager&, TutorialStep& step) {
    const std::string& name = PayloadText::Of(step);
    // The filed undo comes first, so that it is used up; a page that this set did not lock is
    // unlocked directly.
    if (!WhatIsOn(step).TakeBack("locked " + name)) UnlockPage(name);
}

// --- Home

void EnableBattle(TutorialsManager&, TutorialStep&) {
    UIPanel_Matchmaking::SetPanelEnabled(true);
}
void DisableBattle(TutorialsManager&, TutorialStep& step) {
    UIPanel_Matchmaking::SetPanelEnabled(false);
    // EnableBattle does not take this entry back. It stays on file and enables the panel once
    // more, which changes nothing by then.
    WhatIsOn(step).Add("battle button", [] { UIPanel_Matchmaking::SetPanelEnabled(true); });
}
void ShowComets(TutorialsManager&, TutorialStep&) {
    Messaging::Dispatch(Messages::OnFTUE_ShowHomeScreenGachaPanel);
}
void HideComets(TutorialsManager&, TutorialStep& step) {
    Messaging::Dispatch(Messages::OnFTUE_HideHomeScreenGachaPanel);
    WhatIsOn(step).Add("hidden comets", [] { Messaging::Dispatch(Messages::OnFTUE_ShowHomeScreenGachaPanel); });
}
void EnqueueNamedDialog(TutorialsManager&, TutorialStep& step) {
    // The one name known here, compared exactly; any other text opens no dialog.
    if (PayloadText::Of(step) == "RenamePlayer") DialogDefinition_RenamePlayer().EnqueueNow();
}

// --- Other pages

void ScrollStore(TutorialsManager&, TutorialStep& step) {
    // The list and the row travel as one value. A row that cannot be read goes out as -1.
    Messaging::Dispatch(Messages::OnFTUE_ScrollStoreToRow,
                        {PayloadText::Of(step), PayloadText::Integer(PayloadText::Of(step, 1))});
}
void LockStore(TutorialsManager&, TutorialStep& step) {
    const std::string& list = PayloadText::Of(step);
    Messaging::Dispatch(Messages::OnFTUE_LockStoreToTile, list, PayloadText::Of(step, 1));
    // Filed by list, so that lists are unlocked one by one. The name is copied, as the reference
    // points into the step's data.
    WhatIsOn(step).Add("locked " + list, [list] { Messaging::Dispatch(Messages::OnFTUE_UnlockStoreTiles, list); });
}
void UnlockStore(TutorialsManager&, TutorialStep& step) {
    const std::string& list = PayloadText::Of(step);
    if (!WhatIsOn(step).TakeBack("locked " + list)) Messaging::Dispatch(Messages::OnFTUE_UnlockStoreTiles, list);
}
void EnableUnitDetails(TutorialsManager&, TutorialStep& step) {
    const std::optional<bool> enabled = PayloadText::Flag(PayloadText::Of(step));
    if (!enabled) return;
    // The text says whether details are enabled, the screen wants to know whether they are
    // blocked, hence the negation: "False" blocks them and files the undo, "true" only unblocks.
    DeckScreen::SetBlockUnitDetails(!*enabled);
    if (!*enabled) WhatIsOn(step).Add("unit details", [] { DeckScreen::SetBlockUnitDetails(false); });
}

// --- What is said

void ShowLine(TutorialsManager&, TutorialStep& step) {
    // Sends the id of the text; FTUE_Tooltip_Large looks the text up when it hears this. If no
    // such tooltip is enabled at that moment, the line is not shown later either.
    Messaging::Dispatch(Messages::OnFTUE_ShowTooltip_Large, PayloadText::Of(step));
    WhatIsOn(step).Add("line", [] { Messaging::Dispatch(Messages::OnFTUE_HideTooltip_Large); });
}
void HideLine(TutorialsManager&, TutorialStep& step) {
    if (!WhatIsOn(step).TakeBack("line")) Messaging::Dispatch(Messages::OnFTUE_HideTooltip_Large);
}

// --- What is learnt already

void CompleteSetIfOwned(TutorialsManager&, TutorialStep& step) {
    // A unit that is owned already ends the whole set, and the step is then not marked by itself.
    // Otherwise only this step is done and the set goes on.
    if (PlayerManager::Player().IsUnitOwned(PayloadText::Of(step))) return step.ContainingSet().MarkComplete(true);
    step.MarkStepCompleteIfDefault();
}
// For kinds that have no effect here but still need a rule, by which their steps end at once.
void DoNothing(TutorialsManager&, TutorialStep&) {}

}  // namespace

std::span<const TutorialPayloadRule> FrontEndPayloads() {
    using Kind = PayloadType_Game;
    // FindPayloadRule hands out pointers into this array, so it has to be static. A kind belongs
    // in one of the three lists only, since the first match wins.
    static constexpr TutorialPayloadRule c_rules[] = {
        {Kind::LockFrontEndCarousel, LockCarousel},
        {Kind::UnlockFrontEndCarousel, UnlockCarousel},
        {Kind::LockFrontEndScreen, LockScreen},
        {Kind::UnlockFrontEndScreen, UnlockScreen},
        {Kind::EnableEnterBattle, EnableBattle},
        {Kind::DisableEnterBattle, DisableBattle},
        {Kind::ShowHomeScreenGachaPanel, ShowComets},
        {Kind::HideHomeScreenGachaPanel, HideComets},
        {Kind::EnqueueDialog, EnqueueNamedDialog, false},
        {Kind::ScrollStore, ScrollStore},
        {Kind::LockJaggedListToTile, LockStore, false},
        {Kind::UnlockJaggedList, UnlockStore, false},
        {Kind::EnableUnitDetailsScreen, EnableUnitDetails},
        {Kind::ShowLargeTooltip, ShowLine},
        {Kind::HideLargeTooltip, HideLine},
        {Kind::CompleteSetIfUnitOwned, CompleteSetIfOwned, false},
        {Kind::AutoEquipNewCards, AutoEquipNewCards, false},
        {Kind::WaitForVictoryChestAnimation, WaitForVictoryChestAnimation, false},
        {Kind::WaitForRewardRevealConclusion, WaitForRewardRevealConclusion, false},
        {Kind::TriggerBattleProgressWidget, DoNothing},
        {Kind::CompleteBattleProgressWidget, DoNothing},
    };
    return c_rules;
}
