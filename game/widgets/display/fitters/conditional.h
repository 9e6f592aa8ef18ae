#pragma once

#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/device/device.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/ar/session/ar_orientation.h"

// Shows one of two variants by how the device is held; while it is disabled, the horizontal one.
class ConditionalEnableOrientation : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ConditionalEnableOrientation>& type);

    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override { Show({}); }

private:
    void Show(AROrientation::Holding holding);

    engine::Ref<engine::RectTransform> m_horizontalRoot, m_verticalRoot;
    AROrientation::Holding m_holding;
    engine::ScreenOrientation m_latestNativeOrientation = engine::ScreenOrientation::Unknown;
};

// Hides objects behind the general loading screen, and as it is told during dialogs, the tutorial, or without AR.
class ConditionalObjectDisable : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ConditionalObjectDisable>& type);

    void OnUpdate() override;

private:
    bool ShouldHide() const;

    std::vector<engine::Ref<engine::SceneObject>> m_objectsToDisable;
    bool m_disableWhenDialogActive = true;
    bool m_disableDuringFtue = true;
    bool m_disableIfNotArSupported = false;
};

// Lets content switch several objects at once.
class AssetContainer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AssetContainer>& type);

    void EnableAssets() { SetAssetsActive(true); }
    void DisableAssets() { SetAssetsActive(false); }

private:
    void SetAssetsActive(bool active);

    std::vector<engine::Ref<engine::SceneObject>> m_assetList;
};
