/*
 * Holds a chosen name and gives the image beside it the matching sprite when that name changes.
 */
#include "game/ui/images/choose_image_sprite.h"

void ChooseImageSprite::Entry::Describe(engine::TypeBuilder<Entry>& type) {
    type.Record("ChooseImageSprite.Entry");
    ENGINE_FIELDS(Name, Sprite, AllowSubstringMatch);
}

void ChooseImageSprite::Describe(engine::TypeBuilder<ChooseImageSprite>& type) {
    type.Class<engine::Component>("ChooseImageSprite");
    ENGINE_FIELDS(m_entries, m_fallback, m_name);
    type.Member("Name", &ChooseImageSprite::ChosenName, &ChooseImageSprite::Choose);
}

void ChooseImageSprite::Choose(const std::string& name) {
    // The same name again doesn't touch the image, so a sprite that was set on it in the meantime
    // stays.
    if (name == m_name) return;
    m_name = name;
    if (auto* const image = GetComponent<engine::Image>()) image->SetSprite(GetSprite());
}

engine::Sprite* ChooseImageSprite::GetSprite() const {
    for (const Entry& entry : m_entries) {
        // The order of the entries decides: "Gold" with substring matching, listed before
        // "GoldBar", also takes the name "GoldBar".
        const bool isPart = entry.AllowSubstringMatch && m_name.find(entry.Name) != std::string::npos;
        if (isPart || entry.Name == m_name) return entry.Sprite.Get();
    }
    return m_fallback.Get();
}
