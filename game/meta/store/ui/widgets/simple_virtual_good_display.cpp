#include "game/meta/store/ui/widgets/simple_virtual_good_display.h"

#include "engine/types/fields.h"

void SimpleVirtualGoodDisplay::Describe(engine::TypeBuilder<SimpleVirtualGoodDisplay>& type) {
    type.Class<CachedComponent>("SimpleVirtualGoodDisplay");
    ENGINE_FIELDS(m_titleText, m_tierText, m_buyButton, m_promotionalArt, m_useSmallPromoArt);
    type.Operation("OnClickedInfo", &SimpleVirtualGoodDisplay::OnClickedInfo);
    type.Operation("OnClickedBuy", &SimpleVirtualGoodDisplay::OnClickedBuy);
}

void SimpleVirtualGoodDisplay::Init(const std::string& /*storeItemId*/, bool forceSmallArt) {
    m_useSmallPromoArt = forceSmallArt;
    SetVirtualGood(nullptr);
}
void SimpleVirtualGoodDisplay::SetVirtualGood(const StoreItemPtr& /*item*/) {
    sceneObject().SetActive(false);
}
void SimpleVirtualGoodDisplay::RefreshButtonAppearance() {}
void SimpleVirtualGoodDisplay::OnClickedInfo() {}
void SimpleVirtualGoodDisplay::OnClickedBuy() {}
