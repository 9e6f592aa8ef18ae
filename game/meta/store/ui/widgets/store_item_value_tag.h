#pragma once

#include <optional>
#include <string>

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/ui/text/ui_text.h"

// Says how much more one gets for the price: "x2.5" or "+25%". Hidden for an item that boasts of nothing.
class StoreItemValueTag : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StoreItemValueTag>& type);

    void Setup(const StoreItem& storeItem);

private:
    engine::Ref<UIText> m_valueNumText;  // its own text is the format of a multiple

    std::optional<std::string> m_multipleFormat;  // once it was set up, since that overwrites the label
};
