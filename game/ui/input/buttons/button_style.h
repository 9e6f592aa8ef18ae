#pragma once

#include <string>
#include <string_view>

#include "engine/canvas/sprite.h"
#include "engine/shown/materials/material.h"
#include "game/audio/playback/audio_id.h"
#include "game/ui/text/text_style.h"

// --- The older family: four layers with the same sprites in every state. A state hides one by a transparent tint.

enum class ButtonVisualState { Default, Pressed, Inactive, Prominent };
const engine::EnumTable& EnumTableOf(ButtonVisualState);

struct ButtonVisualStateStyle_Cor {
    static void Describe(engine::TypeBuilder<ButtonVisualStateStyle_Cor>& type);

    AudioID m_audioOnClick;
    engine::Color m_defaultTint;
    engine::Color m_pressedBackgroundTint;
    engine::Color m_pressedForegroundTint;
    engine::Color m_prominentGlintTint;
    std::optional<engine::Color> m_textColor;  // none: the label's own
    float m_textOpacity = 1;
};

class UIButtonStyle_Cor : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UIButtonStyle_Cor>& type);

    // The resource "Buttons/UIButtonStyle_" + the name, whatever its letter case; or none.
    static UIButtonStyle_Cor* Find(std::string_view styleName);
    const ButtonVisualStateStyle_Cor* GetStateStyle(ButtonVisualState state) const;

    ButtonVisualStateStyle_Cor m_defaultAppearance, m_inactiveAppearance, m_pressedAppearance, m_prominentAppearance;
    engine::Ref<engine::Sprite> m_defaultSprite;
    engine::Ref<engine::Sprite> m_pressedBackgroundSprite;
    engine::Ref<engine::Sprite> m_pressedForegroundSprite;
    engine::Ref<engine::Sprite> m_prominentGlintSprite;
};

// --- The newer family: each state has a sprite, colours, a scale and a sound.

enum class ButtonVisualState_New { Default, Pressed, Inactive };
const engine::EnumTable& EnumTableOf(ButtonVisualState_New);

struct ButtonVisualStateStyle_Cor_New {
    static void Describe(engine::TypeBuilder<ButtonVisualStateStyle_Cor_New>& type);

    engine::Ref<engine::Sprite> m_backgroundSprite;
    engine::Color m_backgroundColour;
    engine::Color m_foregroundImageColour;
    float m_buttonScale = 1;
    AudioID m_audioOnClick;
    bool m_showScanline = false;
};

struct UIButtonStyleText {
    static void Describe(engine::TypeBuilder<UIButtonStyleText>& type);
    void LoadShort(const engine::ContentNode& node, engine::Loading& loading);  // the style, then three colours by name

    engine::Ref<UITextStyle> m_textStyle;
    int m_defaultColorIndex = -1;  // in that style's palette
    int m_pressedColorIndex = -1;
    int m_inactiveColorIndex = -1;
};

struct UIButtonStyleScanlines {
    static void Describe(engine::TypeBuilder<UIButtonStyleScanlines>& type);

    engine::Ref<engine::Material> m_scanlineMat;
    float m_scanlineScrollRate = 0.1f;  // these are for the driver
    float m_scanlineScale = 0.001f;
    float m_pulseScrollRate = 0.3f;
    float m_pulseScale = 0.0007f;
};

class UIButtonStyle_Cor_New : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UIButtonStyle_Cor_New>& type);

    const ButtonVisualStateStyle_Cor_New& GetStateStyle(ButtonVisualState_New state) const;
    int GetTextColor(ButtonVisualState_New state) const;
    UITextStyle* TextStyle() const { return m_UIButtonTextStyle.m_textStyle.Get(); }
    float ButtonWidth() const { return m_buttonWidth; }  // -1: not fixed
    float ButtonHeight() const { return m_buttonHeight; }

    UIButtonStyleText m_UIButtonTextStyle;
    ButtonVisualStateStyle_Cor_New m_defaultAppearance, m_pressedAppearance, m_inactiveAppearance;
    float m_buttonWidth = -1;
    float m_buttonHeight = -1;
    UIButtonStyleScanlines m_scanlineData;
};
