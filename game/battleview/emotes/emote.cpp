#include "game/battleview/emotes/emote.h"

#include <algorithm>
#include <utility>
#include "game/battleview/emotes/panels.h"

#include "engine/canvas/button.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/scene_object.h"
#include "engine/time/clock.h"
#include "game/match/flow/game_manager.h"
#include "game/units/kinds/general_unit.h"

const engine::EnumTable& EnumTableOf(EmoteType) {
    static constexpr engine::EnumMember members[] = {{"Icon", 0}, {"Phrase", 1}};
    static constexpr engine::EnumTable table{"EmoteType", members};
    return table;
}

void HUDEmote::Describe(engine::TypeBuilder<HUDEmote>& type) {
    type.Class<QM::CachedComponent>("HUDEmote");
    ENGINE_FIELDS(m_emoteTypeMappings);
}

void HUDEmote::EmoteTypeMapping::Describe(engine::TypeBuilder<EmoteTypeMapping>& type) {
    type.Record("EmoteTypeMapping");
    ENGINE_FIELDS(type);
    type.Field("template", &EmoteTypeMapping::art);
}

void HUDEmote::Init(const EmoteData& emoteData, Player& sendingPlayer) {
    m_emote = emoteData;
    m_sendingPlayer = sendingPlayer;
    m_artInstance = nullptr;
    for (const engine::Ref<engine::SceneObject>& child : sceneObject().Children()) engine::Destroy(child.Get());
    const auto mapping = std::ranges::find(m_emoteTypeMappings, emoteData.emoteType, &EmoteTypeMapping::type);
    if (mapping == m_emoteTypeMappings.end()) return;
    m_artInstance = engine::Instantiate(*mapping->art, &sceneObject());
    if (auto* const button = m_artInstance->GetComponent<engine::Button>())
        button->OnClick().Add([this] { OnEmoteClicked(); });
}

void HUDEmote::BeginShow() {
    sceneObject().IsActiveInHierarchy() ? OnEnabled() : sceneObject().SetActive(true);
}

void HUDEmote::OnEnabled() {
    StopAllRoutines();
    if (m_artInstance && m_sendingPlayer) StartRoutine(Refresh());
}

engine::Routine HUDEmote::Refresh() {
    const GeneralUnit* const general = m_sendingPlayer->GetGeneralUnit();
    m_artInstance->SetArt(EmoteId(), general ? general->UnitId() : "", m_sendingPlayer->IsLocalPlayer(), IsActive());
    while (!ArtIsReadyForDisplay()) co_await engine::NextFrame{};
    OnEmoteReadyToShow();
}

void HUDEmoteActive::Describe(engine::TypeBuilder<HUDEmoteActive>& type) {
    type.Class<HUDEmote>("HUDEmoteActive");
    ENGINE_FIELDS(m_showTweener, m_resultsPositionTransform);
}

void HUDEmoteActive::BeginShow() {
    if (m_showTweener) m_showTweener->SkipReverse();
    m_waitingForReadyToShow = true;  // first: a phrase is ready at once
    HUDEmote::BeginShow();
}

void HUDEmoteActive::OnEmoteReadyToShow() {
    if (!std::exchange(m_waitingForReadyToShow, false)) return;
    if (m_showTweener) m_showTweener->Play(Tweener::Direction::Forward);
    m_autoExpireTimer = c_autoExpireInterval;
}

void HUDEmoteActive::Hide() {
    if (sceneObject().IsActiveInHierarchy()) m_showTweener ? m_showTweener->PlayReverse() : HUDEmote::Hide();
}

void HUDEmoteActive::OnUpdate() {
    if (GameManager::Instance()->IsInResultsState() && !std::exchange(m_hasTransitionedToResults, true)) {
        if (auto* const tracker = GetComponent<HUDTrackWorldPosition>()) tracker->SetEnabled(false);
        if (m_resultsPositionTransform) transform().SetPosition(m_resultsPositionTransform->Position());
    }
    if (m_waitingForReadyToShow) return;
    m_autoExpireTimer -= engine::Clock::DeltaTime();
    if (m_autoExpireTimer <= 0) Hide();
    if (m_showTweener && !m_showTweener->IsTweening() && m_showTweener->GetTweenValue() <= 0) HUDEmote::Hide();
}

engine::Vec3 HUDEmoteActive::GetTrackedWorldPosition() {
    const GeneralUnit* const general = SendingPlayer() ? SendingPlayer()->GetGeneralUnit() : nullptr;
    return general ? general->EmotePosition() : engine::Vec3{};
}

void HUDEmotePickable::Describe(engine::TypeBuilder<HUDEmotePickable>& type) {
    type.Class<HUDEmote>("HUDEmotePickable");
}

void HUDEmotePickable::Init(const EmoteData& emoteData, Player& sendingPlayer) {
    HUDEmote::Init(emoteData, sendingPlayer);
    const engine::RectTransform* const art =
        m_artInstance ? engine::RectTransform::Of(m_artInstance->sceneObject()) : nullptr;
    if (art) cachedRectTrans()->SetSize(engine::Axis::Vertical, art->GetRect().height * art->LocalScale().y);
}

void HUDEmotePickable::OnEmoteClicked() {
    if (m_parentPicker) m_parentPicker->RequestSendEmote(EmoteId());
}
