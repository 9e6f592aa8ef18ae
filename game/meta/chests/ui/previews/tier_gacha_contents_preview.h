#pragma once

#include <string>

#include "engine/objects/component.h"
#include "engine/types/type_info.h"

// Shows what one kind of chest can contain at a tier.
class TierGachaContentsPreview : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TierGachaContentsPreview>& type);

    void SetType(const std::string& gachaType);
    void Refresh(int tier);  // nothing changes where the kind has no contents
};
