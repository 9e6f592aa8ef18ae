#include "game/meta/store/ui/widgets/promotional_labels.h"

void PromotionalLabels::Describe(engine::TypeBuilder<PromotionalLabels>& type) {
    type.Class<UIRewardsList>("PromotionalLabels");
}

void PromotionalLabels::Init(const StoreItemPtr& /*item*/) {
    sceneObject().SetActive(false);
}
void PromotionalLabels::RefreshValueTag(const StoreItem& /*item*/) {}
void PromotionalLabels::DisableInheritedContents() {}
