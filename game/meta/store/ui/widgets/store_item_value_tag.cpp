/*
 * Fills the tag that tells how much more an item gives for its price, and hides the whole object
 * when there is nothing to tell.
 */
#include "game/meta/store/ui/widgets/store_item_value_tag.h"

#include "game/core/text/text.h"
#include "game/ui/text/label_format.h"

void StoreItemValueTag::Describe(engine::TypeBuilder<StoreItemValueTag>& type) {
    type.Class<engine::Component>("StoreItemValueTag");
    ENGINE_FIELDS(m_valueNumText);
}

void StoreItemValueTag::Setup(const StoreItem& storeItem) {
    // Read once, before SetText below overwrites the label; a second Setup would otherwise take
    // the last value for the format.
    if (!m_multipleFormat) m_multipleFormat = m_valueNumText->Text();
    std::string value;
    // A multiple wins over a percentage when the item has both.
    if (const std::optional<float> multiple = storeItem.ShouldShowValueMultiple()) {
        value = FormatLabel(*m_multipleFormat, *multiple);
    } else if (const std::optional<int> percentage = storeItem.ShouldShowValuePercentage()) {
        value = "+" + QM::Text::GetFormatted("STR_PERCENTAGE", *percentage);
    }
    m_valueNumText->SetText(value);
    sceneObject().SetActive(!value.empty());
}
