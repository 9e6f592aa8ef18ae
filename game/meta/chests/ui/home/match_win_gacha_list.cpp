#include "game/meta/chests/ui/home/match_win_gacha_list.h"

#include <algorithm>
#include <utility>

#include "game/appflow/screens/general_purpose.h"
#include "game/audio/playback/audio_controller.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/meta/chests/model/slots/slot_requests.h"
#include "game/meta/chests/ui/home/comet_details_panel.h"
#include "game/player/model/player_manager.h"
#include "game/player/model/player_messages.h"
#include "game/ui/screens/screen_manager.h"

namespace {

bool IsHomeCovered() {
    return !LoadingScreenGeneralPurpose::HasGone() || !ScreenManager::IsInstanceCreated() ||
           !ScreenManager::Instance()->CurrentScreen();
}

// What a player is reminded of: nothing unlocks.
bool IsNothingUnlocking() {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    return inventory && !inventory->AnyMatchWinGachaUnlockingOrUnlocked();
}

}  // namespace

void MatchWinGachaPanelMapping::Describe(engine::TypeBuilder<MatchWinGachaPanelMapping>& type) {
    type.Record("MatchWinGachaPanelMapping");
    ENGINE_FIELDS(m_gachaType, m_gachaPanelTemplate);
}

void MatchWinGachaList::Describe(engine::TypeBuilder<MatchWinGachaList>& type) {
    type.Class<engine::Component>("MatchWinGachaList");
    ENGINE_FIELDS(m_gachaPanelMappings, m_gachaPanelParentTransform, m_cometDetailsPanel, m_timeBetweenCtaVFX,
                  m_audioOnCTA, m_audioLoopWhileUnlocking, m_audioFadeOutLength);
}

void MatchWinGachaList::OnCreated() {
    engine::SceneObject& parent = m_gachaPanelParentTransform->sceneObject();
    for (int i = 0; i < parent.ChildCount(); ++i) engine::Destroy(&parent.Child(i));
}

void MatchWinGachaList::OnEnabled() {
    m_listening.To(Messages::OnMatchWinGachaBoxesChanged, this, &MatchWinGachaList::OnMatchWinGachaBoxesChanged);
    const bool wasOpened = std::exchange(m_forceCometRefresh, false);
    const bool wasAwarded = GachaManager::Instance()->Dev_CheckForDevRequestRefreshGacha();
    StartRoutine(RefreshUI(wasOpened || wasAwarded));
}

void MatchWinGachaList::OnDisabled() {
    m_listening.Stop();
}

engine::Routine MatchWinGachaList::RefreshUI(bool showNewBoxes) {
    StopRoutine(m_animateUnlockCtaVFXRoutine);
    while (IsHomeCovered()) co_await engine::NextFrame{};
    if (!PlayerManager::Player().HasReceivedInventory()) co_return;

    bool isUnlocking = false;
    for (int slot = 0; slot < c_gachaSlotsToDisplay; ++slot) {
        const MatchWinGachaBox* const box = PlayerManager::Player().Inventory()->GetCometForMatchWinSlot(slot);
        isUnlocking |= box && box->IsActivelyUnlocking();
        SetSlot(box && (showNewBoxes || !box->isNew) ? box : nullptr, slot);
    }
    PlayLoopWhileUnlocking(isUnlocking);
    if (IsNothingUnlocking() && m_animateUnlockCtaVFXRoutine.IsDone())
        m_animateUnlockCtaVFXRoutine = StartRoutine(AnimateUnlockCtaVFX());
    ProcessQueuedComet();  // the countdown may have ended out of sight
}

const MatchWinGachaPanelMapping* MatchWinGachaList::FindMapping(const std::string& gachaBoxType) const {
    const auto found = std::ranges::find_if(m_gachaPanelMappings, [&](const MatchWinGachaPanelMapping& mapping) {
        return engine::EnumName(mapping.m_gachaType) == gachaBoxType;
    });
    return found != m_gachaPanelMappings.end() ? &*found : nullptr;
}

MatchWinGachaPanel* MatchWinGachaList::GetTemplateForBox(const MatchWinGachaBox* box) const {
    const MatchWinGachaPanelMapping* const found = box ? FindMapping(box->gachaBoxType) : nullptr;
    return (found ? *found : m_gachaPanelMappings.front()).m_gachaPanelTemplate.Get();
}

void MatchWinGachaList::SetSlot(const MatchWinGachaBox* box, int slotIndex) {
    engine::Ref<MatchWinGachaPanel>& panel = m_instantiatedPanels[static_cast<std::size_t>(slotIndex)];
    engine::Ref<MatchWinGachaPanel>& source = m_instantiatedPanelTemplateSources[static_cast<std::size_t>(slotIndex)];
    MatchWinGachaPanel& panelTemplate = *GetTemplateForBox(box);
    if (!panel || source != &panelTemplate || (box && box->isNew)) {
        if (panel) {
            panel->sceneObject().SetActive(false);
            engine::Destroy(&panel->sceneObject());
        }
        panel = &engine::Instantiate(panelTemplate, &m_gachaPanelParentTransform->sceneObject());
        panel->sceneObject().SetSiblingIndex(slotIndex);
        panel->sceneObject().SetName(panelTemplate.Name() + "[" + std::to_string(slotIndex) + "]");
        source = &panelTemplate;
    }
    const engine::Ref<MatchWinGachaList> self = this;
    const auto forceRefreshOnEnable = [self] {
        if (self) self->m_forceCometRefresh = true;
    };
    const auto stopLoop = [this] { PlayLoopWhileUnlocking(false); };
    const auto processQueuedComet = [this] { ProcessQueuedComet(); };
    panel->Set(slotIndex, box != nullptr, m_cometDetailsPanel.Get(),
               {forceRefreshOnEnable, stopLoop, processQueuedComet});
}

void MatchWinGachaList::PlayLoopWhileUnlocking(bool isUnlocking) {
    if (!isUnlocking) {
        if (m_audioReference) m_audioReference->StopAudio();
        return;
    }
    if (!m_audioReference) m_audioReference.emplace(m_audioFadeOutLength);
    if (!m_audioReference->IsPlayingAudioID(m_audioLoopWhileUnlocking))
        m_audioReference->Play(m_audioLoopWhileUnlocking, transform());
}

engine::Routine MatchWinGachaList::AnimateUnlockCtaVFX() {
    const auto isLanding = [](const engine::Ref<MatchWinGachaPanel>& panel) { return panel && panel->IsLanding(); };
    while (std::ranges::any_of(m_instantiatedPanels, isLanding)) co_await engine::NextFrame{};
    while (true) {
        bool hasCalled = false;  // one alone goes on without a gap
        for (int slot = 0; slot < c_gachaSlotsToDisplay; ++slot) {
            if (!IsNothingUnlocking()) co_return;
            const engine::Ref<MatchWinGachaPanel> panel = m_instantiatedPanels[static_cast<std::size_t>(slot)];
            if (!panel || !panel->HasValidGachaBox()) continue;
            panel->ToggleReadyToUnlockCtaVFX(hasCalled = true);
            AudioController::Play(m_audioOnCTA);
            co_await engine::Seconds{m_timeBetweenCtaVFX};
            if (panel) panel->ToggleReadyToUnlockCtaVFX(false);
        }
        if (!hasCalled) co_await engine::NextFrame{};
    }
}

// --- The queue

void MatchWinGachaList::ProcessQueuedComet() {
    const PlayerInventory* const inventory = PlayerManager::Player().Inventory();
    if (!inventory || m_refreshingQueuedComets) return;
    bool isQueued = false;
    for (int slot = 0; slot < c_gachaSlotsToDisplay; ++slot) {
        const MatchWinGachaBox* const box = inventory->GetCometForMatchWinSlot(slot);
        if (box && box->IsActivelyUnlocking()) return;
        isQueued |= box && box->isQueued;
    }
    if (!isQueued) return;
    m_refreshingQueuedComets = true;
    ProcessQueuedMatchWinBox([self = engine::Ref(this)](SlotAnswer answer) {
        if (self) self->m_refreshingQueuedComets = false;
        if (answer != SlotAnswer::Done && answer != SlotAnswer::Outdated)
            TellOfSlotFailure(answer, "STR_COMET_DIALOG_ERRORUNLOCK");
    });
}
