#pragma once

#include <string>

#include "game/audio/playback/audio_reference.h"
#include "game/ui/tooltips/layout.h"

// Gives its element a tooltip, made from a template before its first frame.
class UIToolTipCreatorBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIToolTipCreatorBase>& type);

    static constexpr const char* c_defaultTemplateResourcePath = "Prefabs/UI/Tooltips/StandardTooltip";

    virtual bool BlockOtherTooltips() const = 0;
    virtual bool HideForOtherTooltips() const = 0;

    UIToolTipLayout* CreatedTooltip() const { return m_createdTooltip.Get(); }
    virtual void Enable();
    virtual void Disable();

    void OnStarted() override;

protected:
    // Each does its work once.
    virtual void Init();
    virtual void SetupVisuals();

    engine::Ref<UIToolTipLayout> m_templateOrNone;
    UIToolTipLayout::ExpansionTypes m_expansion = UIToolTipLayout::ExpansionTypes::Left;
    UIToolTipLayout::AnchorTypes m_anchor = UIToolTipLayout::AnchorTypes::Left;
    UIToolTipLayout::TriggerTypes m_triggerType = UIToolTipLayout::TriggerTypes::OnButtonClick;
    engine::Vec2 m_positionOffset;
    float m_textWidth = -1;
    float m_slide = 0.5f;
    bool m_sortUsingCanvas = true;  // above the rest of the screen, and outside its masks
    int m_canvasDepth = 70;
    engine::Ref<engine::RectTransform> m_placeOnObject;

    engine::Ref<UIToolTipLayout> m_createdTooltip;

private:
    void SortAboveScreen();

    bool m_setup = false;
};

// A tooltip with one text, and maybe a voice that reads it.
class UIToolTip_Simple : public UIToolTipCreatorBase, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<UIToolTip_Simple>& type);

    bool BlockOtherTooltips() const override { return false; }
    bool HideForOtherTooltips() const override { return true; }

    void PlayVO();
    AudioReference* GetAudioReference() override { return &m_voiceOver; }

protected:
    void SetupVisuals() override;

    std::string m_stringID;
    std::string m_voAudioID;
    float m_voFadeOutOnDisappear = 0;

private:
    AudioReference m_voiceOver;
};
