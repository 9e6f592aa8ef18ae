#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/ui/overlays/base_overlay.h"

// Shows, of the overlays below its object, exactly those that the current screen names.
class OverlayManager : public QM::SceneSingleton<OverlayManager> {
public:
    static void Describe(engine::TypeBuilder<OverlayManager>& type);

    // By class name. One that stays from screen to screen is not touched.
    void ShowOverlays(const std::vector<std::string>& overlayNames, bool immediate);

    // The first of that class or a derived one, or none.
    template <class T>
    T* GetOverlay() {
        return static_cast<T*>(GetOverlay(&engine::TypeInfo::Of<T>()));
    }
    template <class T>
    bool IsOverlayActiveAndEnabled() {
        return GetOverlay<T>() && GetOverlay<T>()->IsActiveAndEnabled();
    }
    bool IsOverlayActiveAndEnabled(std::string_view className);

    void OnCreated() override { OnAwake(this); }
    void OnStarted() override { Known(); }

private:
    struct KnownOverlay {
        engine::Ref<BaseOverlay> overlay;
        bool isShown = false;
    };

    std::vector<KnownOverlay>& Known();  // found when it starts, or for whoever asks earlier
    BaseOverlay* GetOverlay(const engine::TypeInfo* type);

    std::optional<std::vector<KnownOverlay>> m_knownOverlays;
};
