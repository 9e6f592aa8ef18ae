#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/core/components/cached_component.h"
#include "game/meta/store/model/catalogue/store_item.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"

// One thing on sale, outside the store's page: its picture and name, its price on a button, and a button for more.
class SimpleVirtualGoodDisplay : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<SimpleVirtualGoodDisplay>& type);

    virtual void Init(const std::string& storeItemId, bool forceSmallArt);
    virtual void SetVirtualGood(const StoreItemPtr& item);  // without one it is hidden
    virtual void RefreshButtonAppearance();
    const StoreItemPtr& GetStoreItem() const { return m_storeItem; }

    void OnClickedInfo();
    void OnClickedBuy();

protected:
    engine::Ref<UIText> m_titleText;
    engine::Ref<UIText> m_tierText;
    engine::Ref<UIButton_Base> m_buyButton;
    engine::Ref<engine::Image> m_promotionalArt;
    bool m_useSmallPromoArt = false;

    UICostPtr m_displayedCost;
    StoreItemPtr m_storeItem;
};
