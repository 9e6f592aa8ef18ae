#include "game/battleview/emotes/art.h"

#include <utility>

#include "engine/base/letter_case.h"
#include "engine/content/content.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text.h"

namespace {

constexpr const char* c_emotesBundle = "units/emotes";

}  // namespace

void HUDEmoteArt::Describe(engine::TypeBuilder<HUDEmoteArt>& type) {
    type.Class<engine::Component>("HUDEmoteArt");
    ENGINE_FIELDS(m_background, m_bgFriendly, m_bgHostile);
}

void HUDEmoteArt::SetArt(const std::string& /*emoteId*/, const std::string& /*generalId*/, bool isFriendly,
                         bool /*isActive*/) {
    m_background->SetSprite(isFriendly != IsMirroredDevice() ? m_bgFriendly : m_bgHostile);
}

void HUDEmoteArt_Icon::Describe(engine::TypeBuilder<HUDEmoteArt_Icon>& type) {
    type.Class<HUDEmoteArt>("HUDEmoteArt_Icon");
    ENGINE_FIELDS(m_iconImage);
}

void HUDEmoteArt_Icon::SetArt(const std::string& emoteId, const std::string& generalId, bool isFriendly,
                              bool isActive) {
    HUDEmoteArt::SetArt(emoteId, generalId, isFriendly, isActive);
    StopAllRoutines();
    ReleaseBundle();
    m_loaded = false;
    m_iconImage->SetEnabled(false);
    const std::string name = "EmoteImg_" + emoteId + "_" + generalId;
    m_load = QM::BundleDelivery::Get().LoadAssetAsync(c_emotesBundle, name, false);
    StartRoutine(ShowWhenLoaded(name));
}

engine::Routine HUDEmoteArt_Icon::ShowWhenLoaded(std::string name) {
    while (m_load && !m_load->IsDone()) co_await engine::NextFrame{};
    auto* icon = m_load ? dynamic_cast<engine::Sprite*>(m_load->GetAsset()) : nullptr;
    if (!m_load)
        icon = dynamic_cast<engine::Sprite*>(
            engine::Content::Load(std::string(c_emotesBundle) + "/" + name));  // no bundles
    m_iconImage->SetSprite(icon);
    m_iconImage->SetEnabled(icon != nullptr);
    co_await engine::NextFrame{};
    m_loaded = true;
}

void HUDEmoteArt_Icon::ReleaseBundle() {
    const auto load = std::exchange(m_load, nullptr);
    if (load && load->GetAssetBundleReference())
        QM::BundleDelivery::Get().ReleaseBundleReference(load->GetAssetBundleReference());
}

void HUDEmoteArt_Phrase::Describe(engine::TypeBuilder<HUDEmoteArt_Phrase>& type) {
    type.Class<HUDEmoteArt>("HUDEmoteArt_Phrase");
    ENGINE_FIELDS(m_phraseText);
}

void HUDEmoteArt_Phrase::SetArt(const std::string& emoteId, const std::string& generalId, bool isFriendly,
                                bool isActive) {
    HUDEmoteArt::SetArt(emoteId, generalId, isFriendly, isActive);
    const std::string common = "STR_EMOTE_" + engine::UpperCase(emoteId);
    const std::string own = common + "_" + engine::UpperCase(generalId);
    m_phraseText->SetText(QM::Text::Get(QM::Text::ExistsAndHasValue(own) ? own : common));
    m_phraseText->transform().SetLocalScale({isFriendly ? 1.0f : -1.0f, 1, 1});  // the enemy's bubble is mirrored
}
