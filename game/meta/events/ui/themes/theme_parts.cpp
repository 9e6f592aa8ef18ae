/*
 * Applies the theme of an event to single parts of a panel: colours, gradients, pictures and
 * effects. Each tint, gradient or picture has an identifier whose name is also its key in the
 * theme, so a part looks up its own value when it is given an event. Tints and gradients keep
 * their look when there is no theme, while effects are switched off. Parts may be given events
 * repeatedly, as panels are used again.
 */
#include "game/meta/events/ui/themes/theme_parts.h"

#include <algorithm>

#include "game/core/components/auto_component.h"

namespace {

// Null stands both for no event and for an event without a theme.
const GenericEventUIConfig* ThemeOf(const GenericEventUIPtr& eventUI) {
    return eventUI ? eventUI->GenericEventUIDescription() : nullptr;
}

// The name of the enumerator is the key, so borderGlow looks up "borderGlow". Renaming one in the
// tables below changes what is asked of the theme.
template <engine::TabledEnum Slot>
std::string KeyOf(Slot slot) {
    return std::string(engine::EnumName(slot));
}

}  // namespace

// --- A colour of a graphic

const engine::EnumTable& EnumTableOf(GenericEventUITint::Identifier) {
    // The numbers must follow the order of the enumerators in the class: borderGlow is declared
    // second and so has 1.
    static constexpr engine::EnumMember members[] = {{"border", 0},  {"borderGlow", 1}, {"innerGlow", 2},
                                                     {"title", 3},   {"groupTitle", 4}, {"solidBackground", 5},
                                                     {"iconGlow", 6}};
    static constexpr engine::EnumTable table{"GenericEventUITint.Identifier", members};
    return table;
}

void GenericEventUITint::Describe(engine::TypeBuilder<GenericEventUITint>& type) {
    type.Class<CachedComponent>("GenericEventUITint");
    type.Wire("m_graphic", &GenericEventUITint::m_graphic);
    ENGINE_FIELDS(m_identifier);
}

void GenericEventUITint::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void GenericEventUITint::PopulateFromGenericEvent(const GenericEventUIPtr& eventUI) {
    const GenericEventUIConfig* const theme = ThemeOf(eventUI);
    // Without a theme the graphic keeps the colour it has, which may be that of the event before.
    if (!theme) return;
    // Repeated here because DressInTheme also reaches inactive objects, where m_graphic may not
    // have been found yet.
    QM::AutoComponent::Setup(*this);
    if (m_graphic) m_graphic->SetColor(theme->GetColor(KeyOf(m_identifier)));
}

// --- A colour of a model

const engine::EnumTable& EnumTableOf(GenericEventRendererTint::Identifier) {
    static constexpr engine::EnumMember members[] = {{"vortex1", 0}, {"vortex2", 1}};
    static constexpr engine::EnumTable table{"GenericEventRendererTint.Identifier", members};
    return table;
}

void GenericEventRendererTint::Describe(engine::TypeBuilder<GenericEventRendererTint>& type) {
    type.Class<CachedComponent>("GenericEventRendererTint");
    type.Wire("m_renderer", &GenericEventRendererTint::m_renderer);
    ENGINE_FIELDS(m_identifier);
}

void GenericEventRendererTint::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void GenericEventRendererTint::PopulateFromGenericEvent(const GenericEventUIPtr& eventUI) {
    const GenericEventUIConfig* const theme = ThemeOf(eventUI);
    if (!theme) return;
    QM::AutoComponent::Setup(*this);
    // Either the renderer or its material may be absent, and then nothing is coloured.
    engine::Material* const material = m_renderer ? m_renderer->OwnMaterial() : nullptr;
    if (material) material->SetMainColor(theme->GetColor(KeyOf(m_identifier)));
}

// --- A gradient

const engine::EnumTable& EnumTableOf(GenericEventUIGradient::Identifier) {
    static constexpr engine::EnumMember members[] = {{"backgroundGradient", 0},
                                                     {"borderGradient", 1},
                                                     {"prizeBackgroundGradient", 2},
                                                     {"nextBackgroundGradient", 3},
                                                     {"nextBorderGradient", 4}};
    static constexpr engine::EnumTable table{"GenericEventUIGradient.Identifier", members};
    return table;
}

void GenericEventUIGradient::Describe(engine::TypeBuilder<GenericEventUIGradient>& type) {
    type.Class<CachedComponent>("GenericEventUIGradient");
    type.Wire("m_gradient", &GenericEventUIGradient::m_gradient);
    ENGINE_FIELDS(m_identifier);
}

void GenericEventUIGradient::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

// Works like the tints, but hands over a whole gradient for the slot in place of one colour.
void GenericEventUIGradient::PopulateFromGenericEvent(const GenericEventUIPtr& eventUI) {
    const GenericEventUIConfig* const theme = ThemeOf(eventUI);
    if (!theme) return;
    QM::AutoComponent::Setup(*this);
    if (m_gradient) m_gradient->SetGradient(theme->GetGradientData(KeyOf(m_identifier)));
}

// --- A picture

const engine::EnumTable& EnumTableOf(GenericEventUIImage::Identifier) {
    static constexpr engine::EnumMember members[] = {
        {"background", 0}, {"keyImage", 1},   {"eventIcon", 2},  {"detailsTitleBG", 3}, {"detailsPanelBG", 4},
        {"rulesIconA", 5}, {"rulesIconB", 6}, {"rulesIconC", 7}, {"ladderRewardBG", 8}, {"ladderRewardAmountBG", 9}};
    static constexpr engine::EnumTable table{"GenericEventUIImage.Identifier", members};
    return table;
}

void GenericEventUIImage::Describe(engine::TypeBuilder<GenericEventUIImage>& type) {
    type.Class<UIImageAssetBundleLoader>("GenericEventUIImage");
    ENGINE_FIELDS(m_identifier);
}

void GenericEventUIImage::PopulateFromGenericEvent(const GenericEventUIPtr& eventUI) {
    const GenericEventUIConfig* const theme = ThemeOf(eventUI);
    // Panels are dressed again at each rebuild of the list, so the same event must not load its
    // picture a second time.
    if (!eventUI || eventUI == m_eventUI) return;
    // Noted before the lookup, so an event without a picture for this slot counts as handled too.
    m_eventUI = eventUI;
    const std::string picture = theme ? theme->GetTexturePath(KeyOf(m_identifier)) : std::string();
    // A slot the theme leaves empty keeps the picture it has.
    if (picture.empty()) return;
    m_assetName = picture;
    // The default fills only an empty name, so a bundle set on the template stays in force.
    if (m_assetBundleName.empty()) m_assetBundleName = "ui/events_dressing";
    Populate();
}

// --- Effects

void SpecialEffectsDisplay::SpecialEffectMapping::Describe(engine::TypeBuilder<SpecialEffectMapping>& type) {
    type.Record("SpecialEffectsDisplay.SpecialEffectMapping");
    ENGINE_FIELDS(Key, SceneObject);
}

void SpecialEffectsDisplay::Describe(engine::TypeBuilder<SpecialEffectsDisplay>& type) {
    type.Class<engine::Component>("SpecialEffectsDisplay");
    ENGINE_FIELDS(m_mappings);
}

// Sets every mapped object on or off, so effects of the previous event go out when the new theme
// doesn't enable them. Without a theme all of them are off.
void SpecialEffectsDisplay::SetEventUI(const GenericEventUIPtr& eventUI) {
    const GenericEventUIConfig* const theme = ThemeOf(eventUI);
    for (const SpecialEffectMapping& mapping : m_mappings) {
        if (mapping.SceneObject) mapping.SceneObject->SetActive(theme && theme->IsSpecialEffectEnabled(mapping.Key));
    }
}

// Compares keys only, whether or not the mapping has an object to show.
bool SpecialEffectsDisplay::Knows(const std::string& key) const {
    return std::ranges::find(m_mappings, key, &SpecialEffectMapping::Key) != m_mappings.end();
}
