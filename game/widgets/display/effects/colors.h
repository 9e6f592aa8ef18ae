/*
 * Shared interface colours, and components that pass colours on to graphics and texts.
 */
#pragma once

#include "engine/base/math.h"
#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"

// Channels run from 0 to 1, so colours known as bytes are divided by 255.
struct ColorHelper {
    static constexpr engine::Color Button_Regular{0, 0, 0, 0.5f};
    static constexpr engine::Color Button_Highlighted{0, 0.5f, 0.5f, 0.5f};
    static constexpr engine::Color CurrencyGold{254 / 255.0f, 198 / 255.0f, 10 / 255.0f, 1};
    static constexpr engine::Color CurrencyGlimmerores{1 / 255.0f, 165 / 255.0f, 165 / 255.0f, 1};
};

// Lets a binding colour the graphic beside it while a tween fades it.
class GraphicColorKeepAlpha : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GraphicColorKeepAlpha>& type);

    engine::Color Color() const;
    // Reading Color back after this returns the graphic's own alpha, which may differ from the one
    // given.
    void SetColor(engine::Color color);
};

class UICopyTextColor : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UICopyTextColor>& type);

    void OnLateUpdate() override;

private:
    // Copying waits until both are set; a missing one is no error.
    engine::Ref<UIText> m_srcText, m_destText;
};
