#include "game/widgets/currency/display_provider.h"

#include <algorithm>
#include <limits>
#include <memory>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/core/messages/messaging.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/timelines/timeline_manager.h"

void CurrencyDisplayProvider::Describe(engine::TypeBuilder<CurrencyDisplayProvider>& type) {
    type.Class<QM::Provider<>>("CurrencyDisplayProvider");
}

void CurrencyDisplayProvider::OnCreated() {
    Provider::OnCreated();
    CurrencyDisplays::Set(this);
}

void CurrencyDisplayProvider::OnDestroyed() {
    CurrencyDisplays::Set(nullptr);
    Provider::OnDestroyed();
}

bool CurrencyDisplayProvider::ShouldRun() const {
    return GameServerBackend::IsSignedIn();
}

void CurrencyDisplayProvider::BeginPerformOperation() {
    m_listening.To(Messages::OnCurrencyDeltaApplied, this, &CurrencyDisplayProvider::OnCurrencyDeltaApplied);
    m_listening.To(Messages::OnPlayerDataRefreshed, this, &CurrencyDisplayProvider::OnPlayerDataRefreshed);
    RefreshUI(true);
}

void CurrencyDisplayProvider::EndPerformOperation() {
    m_listening.Stop();
}

void CurrencyDisplayProvider::RegisterCurrencyDisplay(CurrencyType currencyType, int, CurrencyDisplay& displayer) {
    m_registeredCurrencyDisplays.push_back({displayer, currencyType});
}

void CurrencyDisplayProvider::UnregisterCurrencyDisplay(const CurrencyDisplay& displayer) {
    std::erase_if(m_registeredCurrencyDisplays,
                  [&](const TickerMapping& mapping) { return !mapping.displayer || mapping.displayer == &displayer; });
}

// Over a copy: a counter may come or go meanwhile.
void CurrencyDisplayProvider::Refresh(std::optional<CurrencyType> only, bool instant, const std::string& timelineId,
                                      const PlayerData& data) const {
    for (const TickerMapping& mapping : std::vector(m_registeredCurrencyDisplays)) {
        if (mapping.displayer && (!only || only == mapping.currencyType))
            mapping.displayer->RefreshUI(instant, timelineId, &data);
    }
}

void CurrencyDisplayProvider::RefreshCurrencyDisplay(CurrencyType currencyType, const std::string& timelineId,
                                                     bool instant) {
    Refresh(currencyType, instant, timelineId, PlayerManager::Player());
}

void CurrencyDisplayProvider::SetCurrencyDisplayToPrevious(CurrencyType currencyType, int amountGained) {
    if (currencyType != CurrencyType::softCurrency) return;
    const std::int64_t before = PlayerManager::Player().GetCurrencyCount(currencyType) - amountGained;
    const auto previous = std::make_shared<PlayerData>();
    // Whoever came home by way of other pages may have spent it there.
    previous->UpdateCurrencies(
        {.softCurrency = static_cast<int>(std::clamp<std::int64_t>(before, 0, std::numeric_limits<int>::max()))});
    Refresh(currencyType, true, {}, *previous);
}

void CurrencyDisplayProvider::RefreshUI(bool instant) const {
    if (ShouldRun()) Refresh(std::nullopt, instant, {}, PlayerManager::Player());
}

void CurrencyDisplayProvider::OnCurrencyDeltaApplied(CurrencyType currencyType, std::int64_t delta) {
    if (delta > 0 && ShouldRun()) RefreshUISpecific(m_nextUpdateIsImmediate, currencyType);
}

void CurrencyDisplayProvider::RefreshUISpecific(bool instant, CurrencyType currencyType) const {
    for (const TickerMapping& mapping : m_registeredCurrencyDisplays) {
        const auto* const counter = dynamic_cast<engine::Component*>(mapping.displayer.Get());
        if (!counter || mapping.currencyType != currencyType) continue;
        if (counter->sceneObject().IsActiveInHierarchy())
            mapping.displayer->RefreshUI(instant, {}, &PlayerManager::Player());
        return;
    }
    // Without a counter its end is told all the same.
    MetaAnimTimelineManager* const timelines = instant ? nullptr : MetaAnimTimelines::Find();
    if (!timelines) return;
    timelines->TriggerTimeline(ConveyTimelineOf(currencyType), {}, [currencyType] {
        Messaging::Dispatch(Messages::OnCurrencySpewAnimationComplete, currencyType);
    });
}
