#pragma once

#include <string>
#include <string_view>

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/tweens/paths/stitched_marker.h"

// While it is enabled, gains of its currency fly from here: it takes the shared start marker along.
class CurrencyAnimationSource : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CurrencyAnimationSource>& type);

    static std::string StartMarkerOf(::CurrencyType type);

    // Both count from the next enabling on.
    ::CurrencyType CurrencyType() const { return m_currencyType; }
    void SetCurrencyType(::CurrencyType type) { m_currencyType = type; }
    void SetCurrencyType(std::string_view backendCode);  // soft, hard, quest points or a shop shard; else no change

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override { Hold(nullptr); }

private:
    void Hold(StitchedMarker* marker);  // the one before goes back

    ::CurrencyType m_currencyType = ::CurrencyType::softCurrency;
    engine::Ref<StitchedMarker> m_activeMarker;
    engine::Vec3 m_originalPosition;
    std::string m_markerId;
};
