/*
 * Declares the ladder's closing entry, whose look is set from outside through SetUnlockedState and
 * SetMinWidth. A newly reached stage goes through the private Reveal routine, which runs over
 * several frames.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/layout_element.h"
#include "engine/shown/models/particle_system.h"
#include "game/frontend/rank/tier_views.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/tweens/kinds/color.h"
#include "game/widgets/display/rarity/recursive_saturation.h"

// The stage beyond the last tier, which closes the ladder.
class WayfarerEntry : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<WayfarerEntry>& type);

    void SetMinWidth(float width) { m_layoutElement->SetMinWidth(width); }
    void SetUnlockedState(bool unlocked, bool isNewTier);
    void ShowTierCometInfo();

    void OnStarted() override;

private:
    void ShowOverlay(bool unlocked);
    engine::Routine Reveal();

    engine::Ref<engine::LayoutElement> m_layoutElement;
    engine::Ref<engine::SceneObject> m_overlay;
    engine::Ref<TierView> m_tierView;
    // The order matters: Reveal waits for the first to stop playing before it starts the alpha
    // tweens, so that one has to end by itself.
    std::vector<engine::Ref<engine::ParticleSystem>> m_particles;
    std::vector<engine::Ref<TweenAlpha>> m_alphaTweens;
    engine::Ref<RecursiveSaturation> m_recursiveSaturation;
    std::vector<engine::Ref<engine::SceneObject>> m_glowOverlays;
    engine::Ref<UIButton_Cor> m_cometInfoButton;
    std::string m_audioToPlay;
};
