#pragma once

#include <functional>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/shown/models/particle_system.h"
#include "engine/shown/motion/animator.h"
#include "engine/shown/motion/curve.h"
#include "engine/time/routine.h"
#include "game/audio/playback/audio_id.h"
#include "game/core/components/cached_component.h"
#include "game/core/messages/listening.h"
#include "game/meta/chests/records/chest_slots.h"
#include "game/ui/text/tag.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweener_group.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/subtraction_effect.h"

class CometDetailsPanel;

// One slot of the home screen: the comet in it, and how long it takes or costs to open. It knows its slot's number
// alone, since each answer of the server replaces the chests.
class MatchWinGachaPanel : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<MatchWinGachaPanel>& type);

    struct Callbacks {
        std::function<void()> opened;         // its chest is about to open
        std::function<void()> unlocked;       // it shows one that is ready
        std::function<void()> timerFinished;  // the next one may begin
    };

    // One that is new lands, once. A slot may be shown empty until its chest's moment has come.
    void Set(int slotIndex, bool showsChest, CometDetailsPanel* cometDetailsPanel, Callbacks callbacks);
    void RefreshUI();
    void OnClicked();
    void ToggleReadyToUnlockCtaVFX(bool on);
    bool HasValidGachaBox() const { return GachaBox() != nullptr; }
    bool IsLanding() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

private:
    const MatchWinGachaBox* GachaBox() const;  // none: it shows an empty slot

    void Land(MatchWinGachaBox& chest);
    void FlyFromBattleButton();
    engine::Routine RestInPlace();
    void PlayEntryAudio();

    void Recolour();
    void ShowStored(const MatchWinGachaBox& chest);
    void ShowUnlocking(const MatchWinGachaBox& chest);
    void ShowUnlocked();
    void ShowState(const engine::Ref<engine::SceneObject>& state);
    void OnTimerFinished();
    void OnAdvertReduceCometTimer(int slotIndex);

    // --- What it is made of. All but the roots and the three states may be missing.
    engine::Ref<engine::SceneObject> m_panelRoot, m_emptyRoot;
    engine::Ref<engine::SceneObject> m_pendingUnlockState, m_unlockingState, m_unlockedState;  // one of them is shown
    std::vector<engine::Ref<engine::SceneObject>> labels;
    engine::Ref<UIText> m_unlockableStateLabel;
    engine::Ref<engine::SceneObject> m_unlockingStateLabel, m_unlockingStateBackground;  // a lesson's hint
    engine::Ref<engine::SceneObject> m_unlockCtaVfxParent;

    engine::Ref<FrontEndTimer> m_frontEndTimer;
    engine::Ref<UIText> m_gachaCost;
    engine::Ref<FrontEndTimerSubtractionEffect> m_timerSubtractionEffect;

    engine::Ref<engine::Image> m_unlockStateBackground;
    engine::Ref<engine::Sprite> m_ctaBackgroundSprite, m_defaultBackgroundSprite, m_queuedBackgroundSprite;

    engine::Color m_cometColor;
    std::vector<engine::Ref<engine::Image>> m_cometImagesToRecolour;
    engine::Ref<engine::Material> m_particleWithoutTrail, m_particleWithTrail;
    std::vector<engine::Ref<engine::ParticleSystem>> m_cometWithoutTrailParticlesToChangeColourOf;
    std::vector<engine::Ref<engine::ParticleSystem>> m_cometWithTrailParticlesToChangeColourOf;

    engine::Ref<engine::Animator> m_cometEntryAnimation;
    std::vector<engine::Ref<engine::ParticleSystem>> m_cometEntryParticles;
    engine::Ref<Tweener> m_cometEntryPanelAnimation;
    engine::Ref<TweenerGroup> m_unlockedTweenerGroup;
    engine::Ref<engine::RectTransform> m_cometRectTransform, m_cometIdleAnchor;
    engine::Curve m_cometHeightOffset;                            // canvas units, over the flight's progress
    engine::Curve m_cometMoveSpeed = engine::Curve::Constant(1);  // progress a second, over the progress
    AudioID m_audioOnEntry, m_audioOnUnlock;
    engine::Ref<UITag> m_uiTag;

    // --- State
    int m_slotIndex = -1;
    bool m_showsChest = false;
    engine::Ref<CometDetailsPanel> m_cometDetailsPanel;
    Callbacks m_callbacks;
    engine::Ref<engine::RectTransform> m_matchmakingButton;  // where a chest of the last match comes from
    bool m_cometEntryAudioWaiting = false;
    bool m_animatingCometPosition = false;
    float m_animatingCometProgress = 0;
    QM::Listening m_listening;
    engine::Event<>::Token m_onRefresh = 0, m_onFinished = 0;
};
