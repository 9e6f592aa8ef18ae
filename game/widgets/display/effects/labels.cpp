/*
 * Two components that settle by themselves what a label shows. One looks at the text beside it on
 * late updates and, when that has changed, enables either that label or a fallback, depending on
 * whether the font has the characters. The other writes its text once, when it starts.
 */
#include "game/widgets/display/effects/labels.h"

#include "engine/objects/scene_object.h"
#include "engine/text/font_asset.h"
#include "game/core/settings/settings.h"

void FallbackText::Describe(engine::TypeBuilder<FallbackText>& type) {
    type.Class<engine::Component>("FallbackText");
    ENGINE_FIELDS(m_fallbackText);
}

void FallbackText::OnCreated() {
    m_uiText = GetComponent<UIText>();
}

void FallbackText::OnLateUpdate() {
    // The last text begins as no value, which differs even from an empty string, so the first look
    // settles which label is seen.
    if (!m_uiText || m_lastText == m_uiText->Text()) return;
    m_lastText = m_uiText->Text();
    const engine::FontAsset* const font = m_uiText->textStyle() ? m_uiText->textStyle()->GetActiveFontAsset() : nullptr;
    // Empty text counts as drawable even without a font. Other text without a font goes to the
    // fallback.
    const bool canDraw = m_lastText->empty() || (font && font->HasCharacters(*m_lastText));
    m_uiText->SetEnabled(canDraw);
    m_fallbackText->SetEnabled(!canDraw);
    if (!canDraw) m_fallbackText->SetText(*m_lastText);
}

const engine::EnumTable& EnumTableOf(VersionInfo::VersionInfoType) {
    static constexpr engine::EnumMember members[] = {{"All", 0},         {"Build", 1},  {"Version", 2},
                                                     {"Matchmaking", 3}, {"Server", 4}, {"UnitDefsVersion", 5}};
    static constexpr engine::EnumTable table{"VersionInfo.VersionInfoType", members};
    return table;
}

void VersionInfo::Describe(engine::TypeBuilder<VersionInfo>& type) {
    type.Class<engine::Component>("VersionInfo");
    ENGINE_FIELDS(m_text, m_displayType);
}

void VersionInfo::OnStarted() {
    const bool showsVersion = m_displayType == VersionInfoType::All || m_displayType == VersionInfoType::Version;
    if (m_text) m_text->SetText(showsVersion ? "Version: " + QM::Settings::Instance().ReleaseVersion : "");
}
