/*
 * Keeps a number on screen in step with the player's balance of one currency. RefreshUI compares
 * the balance with the number shown: a lower one is counted to directly, while a higher one first
 * starts a timeline of flying coins, whose first arrival starts the count. OnUpdate watches that
 * timeline by its name and reads the balance again when it is over, so the number is brought up to
 * date even if the first coin never reports. The component is registered with the display provider
 * from its creation until it is destroyed.
 */
#include "game/player/ui/currencies/player_currency.h"

#include "game/player/model/player_manager.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/currency/display_provider.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"

void UIPlayerCurrency::Describe(engine::TypeBuilder<UIPlayerCurrency>& type) {
    type.Class<engine::Component>("UIPlayerCurrency");
    ENGINE_FIELDS(m_currencyType, m_currencyImage, m_tickerText, m_targetAmountText, m_spewTarget,
                  m_spewTargetPriority);
}

void UIPlayerCurrency::OnCreated() {
    ShowCurrency();
    Register();
    RefreshUI(true, {}, nullptr);
}

void UIPlayerCurrency::Register() {
    if (!CurrencyDisplayProvider::HasInstance()) return;
    CurrencyDisplayProvider::Instance()->RegisterCurrencyDisplay(m_currencyType, m_spewTargetPriority, *this);
}

void UIPlayerCurrency::Unregister() {
    if (CurrencyDisplayProvider::HasInstance()) CurrencyDisplayProvider::Instance()->UnregisterCurrencyDisplay(*this);
}

void UIPlayerCurrency::ShowCurrency() {
    // An unknown currency leaves the picture and the marker as they were.
    if (m_currencyType == CurrencyType::UNKNOWN) return;
    if (m_currencyImage) m_currencyImage->SetSprite(CurrencyAssets::GetAssets(m_currencyType).UISprite);
    if (m_spewTarget) m_spewTarget->FormatID(std::string(engine::EnumName(m_currencyType)));
}

void UIPlayerCurrency::SetCurrencyType(CurrencyType currencyType) {
    // The provider is told the type on registration, so the display is taken out under the old
    // type and put in again under the new one.
    Unregister();
    m_currencyType = currencyType;
    Register();
    ShowCurrency();
}

void UIPlayerCurrency::SetTargetAmount(std::int64_t targetAmount) {
    if (m_targetAmountText) m_targetAmountText->SetText(" / " + std::to_string(targetAmount));
}

void UIPlayerCurrency::RefreshUI(bool instant, const std::string& overrideTimelineID, const PlayerData* playerData) {
    const std::int64_t balance =
        (playerData ? *playerData : PlayerManager::Player()).GetApparentCurrencyCount(m_currencyType);
    if (instant) return TickToValue(balance, true);
    if (m_tickerText->IsTicking() && m_tickerText->TargetValue() == balance) return;  // its coins have flown
    // With 100 shown, a balance of 150 waits for the coins, while one of 80 goes on to the plain
    // count below.
    if (CompareAgainstCurrentValue(balance) > 0) {
        return CountUpAfterConvey(balance,
                                  overrideTimelineID.empty() ? ConveyTimelineOf(m_currencyType) : overrideTimelineID);
    }
    if (m_tickerText->TargetValue() != balance) TickToValue(balance, false);
}

void UIPlayerCurrency::CountUpAfterConvey(std::int64_t balance, const std::string& timelineID) {
    using Result = MetaAnimTimelineManager::TriggerTimelineResult;
    // The component may be gone by the time the first coin lands, hence the check.
    const auto onFirstCoin = [self = engine::Ref(this)] {
        if (self) self->CountToBalance();
    };
    // Takes only the type along, so the message goes out even if this component no longer exists.
    const auto onLastCoin = [type = m_currencyType] {
        Messaging::Dispatch(Messages::OnCurrencySpewAnimationComplete, type);
    };
    MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find();
    const Result result =
        timelines ? timelines->TriggerTimeline(timelineID, onFirstCoin, onLastCoin) : Result::NotFound;
    // A flight that is already under way is awaited too, unless the ticker is counting. In that
    // case, or when no flight could be started, the number goes straight to the new balance.
    if (result == Result::Success || (result == Result::AlreadyPlaying && !m_tickerText->IsTicking())) {
        m_awaitedConvey = timelineID;
    } else if (m_tickerText->TargetValue() != balance) {
        TickToValue(balance, false);
    }
}

void UIPlayerCurrency::CountToBalance() {
    // The balance is read now and not taken from the start of the flight, so that changes made in
    // between are included.
    const std::int64_t balance = PlayerManager::Player().GetApparentCurrencyCount(m_currencyType);
    if (m_tickerText->TargetValue() != balance) TickToValue(balance, false);
}

void UIPlayerCurrency::OnUpdate() {
    if (m_awaitedConvey.empty()) return;
    MetaAnimTimelineManager* const timelines = MetaAnimTimelines::Find();
    const auto* const convey = timelines ? timelines->FindTimelineTrigger(m_awaitedConvey) : nullptr;
    // A timeline that can no longer be found counts as ended.
    if (convey && convey->IsPlaying()) return;
    // Cleared first, so this happens once for each flight. If the first coin has already set the
    // same target, CountToBalance changes nothing.
    m_awaitedConvey.clear();
    CountToBalance();
}
