/*
 * Gives the widgets on the gallery's pages something to do, with sample prices, timers, counters,
 * tooltips and progress. The demos are separate components that do not call one another. They set
 * up their widgets in OnCreated or OnStarted, and change them in operations that Describe
 * registers by name. State such as a balance or a step count lives in the demo, which passes it on
 * to its widgets after a change.
 */
#include "game/client/gallery/widgets/demos.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/base/math.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "engine/objects/layers.h"
#include "engine/time/clock.h"
#include "game/client/gallery/widgets/pages.h"
#include "game/core/text/date_time_helper.h"
#include "game/core/text/text.h"
#include "game/core/utilities/extension_methods.h"
#include "game/online/requests/server_time.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/currency/cost.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/display/rarity/rarity_recolor.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/timelines/timeline_manager.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/display/tooltips/simplified_tooltip.h"

namespace {

// Shared by the pagination in TabsDemo and by the bar and pips in ProgressDemo.
constexpr int c_demoSteps = 5;

engine::Sprite* DemoIcon() {
    return CurrencyAssets::GetAssets(CurrencyType::hardCurrency).UISprite.Get();
}

}  // namespace

void TabsDemo::Describe(engine::TypeBuilder<TabsDemo>& type) {
    type.Class<engine::Component>("TabsDemo");
    ENGINE_FIELDS(m_pips);
    type.Operation("NextPip", &TabsDemo::NextPip);
}

void TabsDemo::NextPip() {
    // The index is taken before the turn is counted, so the first call, from OnStarted, gives 0,
    // the fifth gives 4 and the sixth comes round to 0.
    m_pips->Init(c_demoSteps, m_turns++ % c_demoSteps);
}

void SectionsDemo::Describe(engine::TypeBuilder<SectionsDemo>& type) {
    type.Class<SnappableScrollList>("SectionsDemo");
    ENGINE_FIELDS(m_buttons);
}

void SectionsDemo::OnStarted() {
    // Button i belongs to child i of the content, so the content needs at least as many children
    // as there are buttons, in the same order.
    for (int i = 0; i < std::ssize(m_buttons); ++i) {
        engine::RectTransform* const section =
            engine::RectTransform::Of(m_listScrollView->Content()->sceneObject().Child(i));
        m_buttons[i]->RebindToList(m_listScrollView, section, [this](engine::Vec2 target) { SetSlideTarget(target); });
    }
}

void CounterDemo::Describe(engine::TypeBuilder<CounterDemo>& type) {
    type.Class<engine::Component>("CounterDemo");
    ENGINE_FIELDS(m_currency, m_ticker);
    type.Operation("Earn", &CounterDemo::Earn);
}

void CounterDemo::Earn() {
    m_owned += 125;
    RefreshUI(false, {}, nullptr);
}

// Brings the ticker to the balance, by way of a timeline if one can be triggered. An instant
// refresh looks for no timeline and counts at once. Otherwise the timeline is given the count to
// run, and it is run here only if triggering does not succeed, so that the number is not left
// behind.
void CounterDemo::RefreshUI(bool instant, const std::string& timelineId, const PlayerData*) {
    // A timeline may run this later, when the demo is gone, so it holds a Ref and checks it. The
    // balance is read at that moment: after two calls of Earn in quick succession, the first count
    // already goes to 250 + 125 + 125 = 500.
    const auto count = [self = engine::Ref<CounterDemo>(this), instant] {
        if (self) self->m_ticker->TickToValue(self->m_owned, instant);
    };
    MetaAnimTimelineManager* const timelines = instant ? nullptr : MetaAnimTimelines::Find();
    const std::string id = timelineId.empty() ? ConveyTimelineOf(m_currency) : timelineId;
    if (!timelines || timelines->TriggerTimeline(id, count) != MetaAnimTimelineManager::TriggerTimelineResult::Success)
        count();
}

void PriceDemo::Describe(engine::TypeBuilder<PriceDemo>& type) {
    type.Class<engine::Component>("PriceDemo");
    ENGINE_FIELDS(m_code, m_storePrice, m_isoCode, m_amount, m_before, m_button, m_saving);
}

void PriceDemo::OnStarted() {
    // A store price makes this a cost in real money, and m_code is then not used. Without one, the
    // cost is m_code with the whole part of m_amount, so that 4.99 counts as 4.
    const bool isMoney = !m_storePrice.empty();
    const auto amount = static_cast<std::int64_t>(m_amount);
    UICostPtr cost =
        isMoney ? UICost::FromRealMoney(m_storePrice, m_isoCode, m_amount) : UICost::FromKVP(m_code, amount);
    // An offer is built from the currency and both prices; the first cost serves only to tell the
    // currency.
    if (m_before > 0) cost = UICost::FromInGameCurrency(cost->CurrencyType(), amount, m_before);
    m_button->SetTextManual(cost->PreferredPrice(), cost->FallbackPrice());
    // What the player owns decides for in-game prices only; a button with a real price stays on.
    m_button->SetInteractable(isMoney || cost->PlayerCanAffordThis());
    m_saving->sceneObject().SetActive(cost->IsOnOffer());
    m_saving->SetText("-" + cost->OfferSavingString());
}

void CardDemo::Describe(engine::TypeBuilder<CardDemo>& type) {
    type.Class<engine::Component>("CardDemo");
    ENGINE_FIELDS(m_rarityColors, m_rarity, m_frame, m_ground, m_icon, m_burn);
    type.Operation("Toggle", &CardDemo::Toggle);
}

void CardDemo::OnCreated() {
    m_frame->SetSprite(m_rarityColors->GetCardFrameSpriteForRarity(m_rarity));
    m_ground->SetSprite(m_rarityColors->GetBackgroundPanelSpriteForRarity(m_rarity));
    m_icon->SetSprite(m_rarityColors->GetSpriteForRarity(m_rarity, RarityColors::SpriteType::Large));
    // The colours take the rarity as a number and this component takes the enum, so m_rarity must
    // hold values of CardEnums::Rarity.
    GetComponent<RarityRecolor>()->SetRarity(static_cast<CardEnums::Rarity>(m_rarity));
    m_burn->SetProgress(m_progress);
}

void CardDemo::Toggle() {
    // Zero is the resting grey, which OnUpdate leaves alone. The burn therefore starts just above
    // it, at 0.01, to be picked up by the next update.
    m_progress = m_progress > 0 ? 0 : 0.01f;
    m_burn->SetProgress(m_progress);
}

void CardDemo::OnUpdate() {
    // Adds the frame's time until 1 is reached, so a burn takes about a second. At 0 and from 1
    // upwards nothing moves.
    if (m_progress > 0 && m_progress < 1) m_burn->SetProgress(m_progress += engine::Clock::DeltaTime());
}

void HomeDemo::Describe(engine::TypeBuilder<HomeDemo>& type) {
    type.Class<engine::Component>("HomeDemo");
    ENGINE_FIELDS(m_model);
    type.Operation("OpenDialog", &HomeDemo::OpenDialog);
    type.Operation("OpenNews", &HomeDemo::OpenNews);
    type.Operation("OpenEffects", &HomeDemo::OpenEffects);
}

void HomeDemo::OnCreated() {
    // Goes through the children as well, which would otherwise keep their own layers.
    QM::ExtensionMethods::SetLayerRecursively(m_model.Get(), engine::LayerByName("UI3D2"));
}

void HomeDemo::OpenDialog() {
    UIDialogManager::Instance()->EnqueueInfoDialog(false, "STR_WIDGETS_BACK_KEY", "STR_WIDGETS_BACK_KEY_BODY");
}

void HomeDemo::OpenNews() {
    ScreenManager::Instance()->Show<WidgetWebScreen>();
}

void HomeDemo::OpenEffects() {
    ScreenManager::Instance()->Show<WidgetEffectsScreen>();
}

void TooltipDemo::Describe(engine::TypeBuilder<TooltipDemo>& type) {
    type.Class<engine::CanvasComponent>("TooltipDemo");
    type.Operation("ShowStandard", &TooltipDemo::ShowStandard);
    type.Operation("ShowExtended", &TooltipDemo::ShowExtended);
    type.Operation("ShowBubble", &TooltipDemo::ShowBubble);
}

void TooltipDemo::ShowStandard() {
    CorvaneTooltip::Instance()->ShowStandardMode("STR_HARDCURRENCY_NODIGIT", "STR_WIDGETS_TIP", DemoIcon(),
                                                 &rectTransform());
}

void TooltipDemo::ShowExtended() {
    CorvaneTooltip::Instance()->ShowExtendedMode("STR_HARDCURRENCY_NODIGIT", "STR_WIDGETS_TIP", DemoIcon(),
                                                 &rectTransform(), "STR_GALLERY_OPEN",
                                                 [] { ScreenManager::Instance()->Show<WidgetPageAt<1>>(); });
}

void TooltipDemo::ShowBubble() {
    // This tooltip is given finished text, so the key is looked up here; the other two are given
    // the keys.
    SimplifiedTooltip::Instance()->ShowTextTooltip(QM::Text::Get("STR_WIDGETS_TIP"), rectTransform());
}

void ProgressDemo::Describe(engine::TypeBuilder<ProgressDemo>& type) {
    type.Class<engine::Component>("ProgressDemo");
    ENGINE_FIELDS(m_timers, m_countdown, m_offer, m_lastCall, m_subtraction, m_bar, m_pips, m_feedback, m_name,
                  m_messageBox);
    type.Operation("Advance", &ProgressDemo::Advance);
    type.Operation("Rush", &ProgressDemo::Rush);
    type.Operation("AskToReset", &ProgressDemo::AskToReset);
}

void ProgressDemo::OnStarted() {
    if (!ServerTime::IsServerTimeValid()) return;  // the page is shown by itself
    const QM::DateTime now = ServerTime::UTCTimeNow();
    std::chrono::hours ahead(3);
    // Each timer gets 25 times the span of the one before: 3 hours, then 75, then 1875.
    for (const engine::Ref<FrontEndTimer>& timer : m_timers) timer->Start(now + std::exchange(ahead, ahead * 25));
    m_countdown->EndTime = now + std::chrono::minutes(95);
    m_offer->SetupFromEndTime(now + std::chrono::seconds(45));
    // Ends at the same moment as the offer above.
    m_lastCall->SetEndTime(now + std::chrono::seconds(45));
    m_pips->SetupPips(c_demoSteps);
    Show();
}

void ProgressDemo::Show() {
    // The cast comes before the division, since whole numbers would give 0 for each step below 5.
    // Two steps give 0.4.
    m_bar->FillToTargetValue(static_cast<float>(m_steps) / c_demoSteps);
    m_pips->SetVisiblePips(m_steps, true);
}

void ProgressDemo::Advance() {
    using State = InputFieldWithErrorStates::State;
    const bool isNamed = !m_name->InputField()->Text().empty();
    m_name->SetState(isNamed ? State::Default : State::Missing);
    // Looks at the count before it is raised: the press that goes from 4 to 5 still reports
    // success, and the next one reports that it is full. A missing name marks the field but does
    // not hold the step back.
    m_feedback->SetFeedbackState(m_steps < c_demoSteps ? "SUCCESS" : "FULL", 2);
    m_steps = std::min(m_steps + 1, c_demoSteps);
    Show();
}

void ProgressDemo::Rush() {
    constexpr std::chrono::minutes c_saved(15);
    // There must be at least one timer, as front() of an empty vector is undefined.
    FrontEndTimer& timer = *m_timers.front();
    // Starts the timer again with 15 minutes less: 3 hours left become 2 hours 45. The effect
    // plays only if Start reports success.
    if (timer.Start(ServerTime::UTCTimeNow() + timer.RemainingTime() - c_saved))
        m_subtraction->PlayTimeDifferenceEffect(c_saved);
}

void ProgressDemo::AskToReset() {
    m_messageBox->Show("STR_WIDGETS_RESET", "STR_WIDGETS_RESET_BODY", "STR_OK", "STR_CANCEL",
                       [this](UIMessageBox::Result result) {
                           // Only OK clears the steps; after any other answer Show draws the same
                           // count again.
                           if (result == UIMessageBox::Result::OK) m_steps = 0;
                           Show();
                       });
}
