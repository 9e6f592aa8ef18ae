/*
 * Moves one unit at a time through three slots: DisplayCharacter fills m_requested, OnUpdate moves
 * it to m_loading and polls it there, and FinishLoad moves it to m_loaded and announces it. Each
 * slot owns its character, so resetting a slot also takes its model down. On a home screen stage,
 * enabling and deck changes raise a flag, from which OnUpdate starts a routine that waits for the
 * equipped general's bundle and then goes through DisplayCharacter too. OnStarted has to run
 * before the first load, because BeginLoad works from the scale and position recorded there.
 */
#include "game/frontend/stage/character_stage.h"

#include <algorithm>
#include <utility>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/ar/session/ar_view.h"
#include "game/core/messages/screen_messages.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/model/player_manager.h"
#include "game/widgets/display/viewer/rotatable.h"
#include "game/widgets/parts.h"

void CharacterStage::PerUnitOverride::Describe(engine::TypeBuilder<PerUnitOverride>& type) {
    type.Record("CharacterStage.PerUnitOverride");
    ENGINE_FIELDS(UnitId, Scale, Offset);
}

void CharacterStage::Describe(engine::TypeBuilder<CharacterStage>& type) {
    type.Class<engine::Component>("CharacterStage");
    ENGINE_FIELDS(m_perUnitOverrides, m_stageTransform, m_loadingSpinners, m_displayType, m_shadowPlane);
}

void CharacterStage::OnStarted() {
    ShowSpinners(false);
    if (!m_stageTransform) m_stageTransform = transform();
    // Recorded before any override is applied, so that each unit's override starts from the plain
    // stage and not from the previous unit's.
    m_initialScale = m_stageTransform->LocalScale();
    m_initialPosition = m_stageTransform->LocalPosition();
}

// --- Requested, loading, loaded

void CharacterStage::DisplayCharacter(const std::string& unitId, bool /*unloadCurrent*/) {
    if (m_loaded && m_loaded->UnitId() != unitId) m_loaded.reset();
    // A load under way is dropped even if it is for the same unit, which then starts over.
    m_loading.reset();
    m_requested = std::make_unique<CharacterStageCharacter>(unitId, m_displayType);
    m_requestedUnitId = unitId;
}

void CharacterStage::UnloadCharacters() {
    m_requested.reset();
    m_loading.reset();
    m_loaded.reset();
}

void CharacterStage::OnUpdate() {
    if (ShouldStageGeneral()) {
        // Lowered before the routine starts, so that a deck change during its wait can raise it
        // again for another run.
        m_needToRefreshGeneral = false;
        m_generalRoutine = StartRoutine(StageGeneral(PlayerManager::Player().EquippedDeck().GeneralUnitId()));
    }
    if (m_loading) {
        if (m_loading->Process()) FinishLoad();
    } else if (m_requested) {
        // With nothing loaded the comparison gets null and is false, so the load begins. Its first
        // Process comes with the next update.
        if (!m_requested->IsSameUnitAs(m_loaded.get())) return BeginLoad();
        m_requested.reset();
        Announce();
    }
}

void CharacterStage::BeginLoad() {
    ShowSpinners(true);
    m_loading = std::move(m_requested);
    // The override changes the stage, not the model: an initial scale of {2, 2, 2} with a Scale of
    // 1.5 gives {3, 3, 3}. A unit without an entry takes the default record, whose Scale of 1
    // brings the initial scale back.
    const auto found = std::ranges::find(m_perUnitOverrides, m_loading->UnitId(), &PerUnitOverride::UnitId);
    const PerUnitOverride change = found == m_perUnitOverrides.end() ? PerUnitOverride() : *found;
    m_stageTransform->SetLocalScale(m_initialScale * change.Scale);
    m_stageTransform->SetLocalPosition(m_initialPosition + change.Offset);
    m_loading->BeginAsyncLoad(*m_stageTransform);
}

void CharacterStage::FinishLoad() {
    // Has to come first: the transform lookup and Announce below both read m_loaded.
    m_loaded = std::move(m_loading);
    if (const InputRotatable* const rotatable = GetComponent<InputRotatable>()) {
        const engine::Vec3 turned = rotatable->transform().LocalRotation().EulerAngles();
        // Replaces the rotation that Place gave the model. Only y changes sign: a rotatable at {0,
        // 30, 0} gives {0, -30, 0}.
        m_loaded->SetRotation(engine::Quat::Euler({turned.x, -turned.y, turned.z}));
    }
    // Taken out even if there is no model to put there, so a cached placement serves one load
    // only. It is applied last and so wins over the rotation above.
    const std::optional<Placement> placement = std::exchange(m_placementToRestore, std::nullopt);
    if (engine::Transform* const model = GetLoadedCharacterTransform(); model && placement) {
        model->SetPosition(placement->position);
        model->SetRotation(placement->rotation);
    }
    Announce();
}

void CharacterStage::Announce() {
    ShowSpinners(false);
    // The container may be null, since Process also reports ready when the asset has none.
    Messaging::Dispatch(Messages::OnCharacterStageLoaded, GetLoadedUnitContainer());
}

void CharacterStage::ShowSpinners(bool shown) const {
    for (const engine::Ref<engine::SceneObject>& spinner : m_loadingSpinners) ShowPart(spinner, shown);
}

// --- The model

engine::Transform* CharacterStage::GetLoadedCharacterTransform() const {
    return GetStagedCharacter() ? &GetStagedCharacter()->transform() : nullptr;
}

std::vector<engine::Animator*> CharacterStage::GetLoadedAnimators() const {
    if (!GetStagedCharacter()) return {};
    return GetStagedCharacter()->GetComponentsBelow<engine::Animator>();
}

void CharacterStage::CacheCurrentCharTransformData() {
    if (const engine::Transform* const model = GetLoadedCharacterTransform())
        m_placementToRestore = Placement{model->Position(), model->Rotation()};
}

void CharacterStage::OnLateUpdate() {
    if (m_shadowPlane && GetStagedCharacter() && ARView::IsOn())
        m_shadowPlane->SetPosition(GetLoadedCharacterTransform()->Position());
}

// --- The general at home

void CharacterStage::OnEnabled() {
    if (m_displayType != StageDisplayType::HomeScreen) return;
    m_listening.To(Messages::OnDeckChanged, this, &CharacterStage::OnDeckChanged);
    // Raised at each enabling, which catches up on deck changes that went unheard while the stage
    // was disabled and replaces a routine that OnDisabled stopped.
    m_needToRefreshGeneral = true;
}

void CharacterStage::OnDisabled() {
    if (m_displayType != StageDisplayType::HomeScreen) return;
    m_listening.Stop();
    StopRoutine(m_generalRoutine);
}

void CharacterStage::OnDeckChanged(const DeckData* /*deck*/, DeckData::Source /*source*/) {
    if (PlayerManager::Player().EquippedDeck().GeneralUnitId() != m_requestedUnitId) m_needToRefreshGeneral = true;
}

// The flag stays up until all the other conditions hold, so a refresh is put off rather than lost.
// Waiting for the old routine to end keeps two from running at once.
bool CharacterStage::ShouldStageGeneral() const {
    return m_needToRefreshGeneral && !m_requested && m_generalRoutine.IsDone() && GameServerBackend::IsSignedIn() &&
           PlayerManager::Player().HasReceivedDecks();
}

// The id is taken by value because the routine goes on over several frames, when the caller's
// argument may be gone.
engine::Routine CharacterStage::StageGeneral(std::string generalId) {
    const auto holdsIt = [&](const auto& character) { return character && character->UnitId() == generalId; };
    const BundleContents::BundledUnit* const unit = BundleContents::Instance()->FindBundleForUnitFrontEnd(generalId);
    if (generalId.empty()) UnloadCharacters();
    if (unit && !holdsIt(m_loading) && !holdsIt(m_loaded)) {
        ShowSpinners(true);
        // Copied, so that the loop below does not reach through unit after a suspension.
        const std::string bundle = unit->m_bundleName;
        if (!BundledContentManager::IsBundleAvailable(bundle))
            AssetBundles::AssetBundleManager::LoadAssetBundle(bundle);
        while (!BundledContentManager::IsBundleAvailable(bundle)) co_await engine::NextFrame{};
        DisplayCharacter(generalId, false);
    }
    // Leaves the spinners on while a request or load is under way, for Announce to turn off later,
    // and turns them off if the general already stands.
    ShowSpinners(IsLoadingCharacter());
}
