#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/tutorial/model/time_slower.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"
#include "game/ui/tooltips/creators.h"

class UIToolTip_Tutorial;

// A tooltip of a lesson, as an asset.
class TutorialPopupDefinition : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<TutorialPopupDefinition>& type);

    UIToolTip_Tutorial& AttachComponentToSceneObject(engine::SceneObject& target,
                                                     engine::Ref<engine::RectTransform> spotlightTarget = {}) const;

    std::string TutorialID;                    // that of the messages which show and hide it
    float TweenDelay = 0;                      // before it shows
    std::string NameOfSpotlightTargetOrEmpty;  // below the object; empty: the object itself
    engine::Ref<UIToolTipLayout> Template;     // none: the standard one
    UIToolTipLayout::ExpansionTypes Expansion{};
    UIToolTipLayout::AnchorTypes Anchor{};
    UIToolTipLayout::TriggerTypes TriggerType{};  // only ever Manual
    engine::Vec2 PositionOffset;
    float TextWidth = -1;
    float Slide = 0.5f;
    bool SortUsingCanvas = true;
    int CanvasDepth = 70;
    std::string String;
    std::string VOAudioID;
    float VOFadeOutOnDisappear = 1;
};

// Gives its object the tooltip of a definition.
class TutorialTooltipReference : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TutorialTooltipReference>& type);

    void OnCreated() override { m_tutorialDefinition->AttachComponentToSceneObject(sceneObject()); }

private:
    engine::Ref<TutorialPopupDefinition> m_tutorialDefinition;
};

// A tooltip that comes and goes by messages with its id, and may dim all but its target.
class UIToolTip_Tutorial : public UIToolTip_Simple {
public:
    static void Describe(engine::TypeBuilder<UIToolTip_Tutorial>& type);

    static constexpr const char* c_hideAllKey = "<hideall>";  // as an id, hides them all

    void InitFromDefinition(const TutorialPopupDefinition& definition,
                            engine::Ref<engine::RectTransform> spotlightTarget);
    static bool TooltipShowing();  // what the last of all these did
    static void SetTooltipShowing(bool showing);

    bool BlockOtherTooltips() const override { return true; }
    bool HideForOtherTooltips() const override { return false; }
    void OnDestroyed() override { m_listening.Stop(); }

protected:
    void Init() override;
    void SetupVisuals() override;

private:
    void OnShow(const std::string& tutorialId);
    void OnHide(const std::string& tutorialId);

    std::string m_tutorialID;
    float m_tweenDelay = 0;
    engine::Ref<engine::RectTransform> m_spotlightTarget;
    bool m_isInitialised = false;
    bool m_hasVisuals = false;
    QM::Listening m_listening;
};

// Slows the battle down while it is active.
class UISlowMoTutorial : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UISlowMoTutorial>& type);

    bool SlowToZero() const { return m_useSlowdown && m_slowdown.GotoZeroScale; }
    bool IsActive() const { return m_active; }
    virtual void Activate();
    virtual void Deactivate(bool immediate);

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    std::string m_tutorialID;

private:
    bool m_useSlowdown = true;
    TutorialTimeSlower::Data m_slowdown;
    bool m_active = false;
    engine::Ref<TutorialTimeSlower> m_timeslower;
};

// One that speaks: a dialog that comes and goes by messages with its id. Time returns when it is closed in any way.
class UISlowMoTutorial_Simple : public UISlowMoTutorial {
public:
    static void Describe(engine::TypeBuilder<UISlowMoTutorial_Simple>& type);

    void Activate() override;
    void Deactivate(bool immediate) override;

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnShow(const std::string& tutorialId);
    void OnHide(const std::string& tutorialId);
    void OnReloadGame();

    engine::Ref<DialogDefinitionAsset_Base> m_definition;
    std::weak_ptr<DialogInstance<>> m_dialog;
    QM::Listening m_listening;
};

namespace Messages {
// Each with the id that was asked for; nobody hears them yet.
inline constexpr QM::Message<std::string> OnTutorialPopupShown{"OnTutorialPopupShown"};
inline constexpr QM::Message<std::string> OnTutorialPopupHidden{"OnTutorialPopupHidden"};
inline constexpr QM::Message<std::string> OnBattleTutorialPopupShown{"OnBattleTutorialPopupShown"};
inline constexpr QM::Message<std::string> OnBattleTutorialPopupHidden{"OnBattleTutorialPopupHidden"};
}  // namespace Messages
