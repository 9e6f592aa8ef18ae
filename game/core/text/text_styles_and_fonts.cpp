/*
 * Brings text styles, and the labels that wear them, up to date after a change. SelectCharSet
 * switches the styles under "TextStyles" and remembers the choice for the process, but visits no
 * label itself; restyling labels or refreshing their texts takes a separate call. The forms that
 * take roots gather the labels below them and end in the form that takes a list, which calls each
 * label with force set.
 */
#include "game/core/text/text_styles_and_fonts.h"

#include "engine/base/process_state.h"
#include "engine/objects/object_life.h"
#include "engine/objects/scene.h"
#include "game/core/services/module_log.h"

namespace QM {

namespace {

struct LastUsed {
    CharSet charSet = CharSet::Latin;
};

}  // namespace

void TextStyle::Describe(engine::TypeBuilder<TextStyle>& type) {
    type.Class<engine::Asset>("QM.TextStyle");
    ENGINE_FIELDS(IsPlaceholderObject, m_fontName, m_fontVariant);
}

void TextStylesAndFontsManager::SelectCharSet(CharSet charSet) {
    CharSet& lastUsed = engine::ProcessState<LastUsed>().charSet;
    // The exchange stores the new value and compares the old one. The state starts as Latin, so a
    // first call for Latin leaves the styles as they were loaded.
    if (charSet == std::exchange(lastUsed, charSet)) return;
    for (TextStyle* style : engine::Resources::LoadAll<TextStyle>("TextStyles")) style->SelectCharSet(charSet);
}

TextStyle& TextStylesAndFontsManager::CreatePlaceholderTextStyle() {
    // Falls back to plain TextStyle when no type of that name is registered. The cast below is
    // unchecked, so a registered UITextStyle must derive from TextStyle.
    const engine::TypeInfo* const ofLabels = engine::TypeRegistry::Find("UITextStyle");
    const engine::TypeInfo& type = ofLabels ? *ofLabels : engine::TypeInfo::Of<TextStyle>();
    auto& style = static_cast<TextStyle&>(engine::ObjectLife::Own(type.Create()));
    style.SetName("Select a style...");
    style.IsPlaceholderObject = true;
    style.m_fontName = "Arial";
    style.m_fontVariant = "Regular";
    return style;
}

void TextStylesAndFontsManager::ReapplyStyleOnObjects(const std::vector<StyledLabel*>& labels) {
    // Labels are called without a test for null, unlike the roots below.
    for (StyledLabel* label : labels) label->ApplyStyle(true);
}

void TextStylesAndFontsManager::ReapplyStyleOnChildren(const engine::SceneObject* root) {
    if (root) ReapplyStyleOnObjects(root->GetComponentsBelow<StyledLabel>(engine::Inactive::Include));
}

void TextStylesAndFontsManager::ReapplyStyleOnChildren(const std::vector<engine::SceneObject*>& roots) {
    for (const engine::SceneObject* root : roots) ReapplyStyleOnChildren(root);
}

void TextStylesAndFontsManager::RefreshTextOnObjects(const std::vector<StringIdLabel*>& labels) {
    for (StringIdLabel* label : labels) label->RefreshText(true);
}

void TextStylesAndFontsManager::RefreshTextOnChildren(const engine::SceneObject* root) {
    if (root) RefreshTextOnObjects(root->GetComponentsBelow<StringIdLabel>(engine::Inactive::Include));
}

void TextStylesAndFontsManager::RefreshTextOnChildren(const std::vector<engine::SceneObject*>& roots) {
    for (const engine::SceneObject* root : roots) RefreshTextOnChildren(root);
}

void TextStylesAndFontsManager::Debug_ReapplyStylesInScene() {
    ReapplyStyleOnObjects(engine::Scenes::FindAll<StyledLabel>());
}

void TextStylesAndFontsManager::Debug_RefreshStringsInScene() {
    RefreshTextOnObjects(engine::Scenes::FindAll<StringIdLabel>());
}

void TextStylesAndFontsManager::Debug_LogNumberOfLoadedTextStyles(const std::string& prefix) {
    // Asks for the styles that are loaded already, whereas SelectCharSet calls LoadAll.
    const std::size_t count = engine::Resources::AllLoaded<TextStyle>().size();
    ModuleLog::Get("Languages").Write(prefix + " : Loaded textstyle count = " + std::to_string(count));
}

}  // namespace QM
