#pragma once

#include "game/frontend/rewards/rewards_list.h"
#include "game/meta/store/model/catalogue/store_item.h"

// What lies over the picture of something on sale: its contents, badges such as "New", and how much one saves.
class PromotionalLabels : public UIRewardsList {
public:
    static void Describe(engine::TypeBuilder<PromotionalLabels>& type);

    void Init(const StoreItemPtr& item);  // without an item it is hidden
    void RefreshValueTag(const StoreItem& item);
    void DisableInheritedContents();
};
