#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/text_label.h"
#include "engine/text/font_asset.h"
#include "game/core/text/text_styles_and_fonts.h"

// The sizes of a style in one character set.
struct UITextStyleDef {
    static void Describe(engine::TypeBuilder<UITextStyleDef>& type);

    QM::CharSet m_fontSet = QM::CharSet::Latin;
    float m_size = 20;
    bool m_autoSize = false;
    float m_minSize = 18;
    float m_maxSize = 28;
    float m_charSpacing = 10;
    float m_lineSpacing = 0;
    float m_paraSpacing = 0;
};

// One entry of a style's palette.
struct UITextStyleColor {
    static void Describe(engine::TypeBuilder<UITextStyleColor>& type);
    void LoadShort(const engine::ContentNode& node, engine::Loading& loading);  // a name of the content's palette

    std::string m_name = "Default";
    engine::Color m_col;
    bool m_useGradient = false;
    engine::Color m_topLeft, m_topRight, m_bottomLeft, m_bottomRight;
};

// How a kind of text looks: font and sizes for each character set, and the colours that its labels pick from. Those in
// the resources folder "TextStyles" follow the language.
class UITextStyle : public QM::TextStyle {
public:
    static void Describe(engine::TypeBuilder<UITextStyle>& type);

    // For the current language, chosen at first use and again as long as no font is found. Either may be none.
    const UITextStyleDef* GetActiveStyleDef();
    engine::FontAsset* GetActiveFontAsset();
    void SelectCharSet(QM::CharSet charSet) override;
    void UpdateActiveStyleDef();  // a set that it doesn't list gets the first record

    // What the palette lacks is white and named "Default"; its index is -1.
    engine::Color GetStyleColor(int index) const { return GetStyleColorObject(index).m_col; }
    engine::Color GetStyleColor(std::string_view name) const { return GetStyleColorObject(name).m_col; }
    int GetStyleIndex(std::string_view name) const;
    const UITextStyleColor& GetStyleColorObject(int index) const;
    const UITextStyleColor& GetStyleColorObject(std::string_view name) const {
        return GetStyleColorObject(GetStyleIndex(name));
    }
    std::vector<std::string> GetStyleColorNames() const;  // first "<Ignore>", for index -1

    bool m_useSmallCaps = false;
    bool m_useNewSettings = false;  // without it the next six are left to each label
    bool m_useBold = false;
    bool m_useItalics = false;
    bool m_underline = false;
    bool m_strikethrough = false;
    bool m_forceLowercase = false;
    bool m_forceUppercase = false;
    engine::TextOutline m_outline;
    std::vector<UITextStyleDef> m_styleDefs{{.m_size = 30, .m_minSize = 0, .m_maxSize = 0, .m_charSpacing = 0}};
    std::vector<UITextStyleColor> m_styleColors{1};

private:
    void SelectForLanguageIfNeeded();

    engine::Ref<engine::FontAsset> m_activeFontAsset;
    QM::CharSet m_activeFontSet = QM::CharSet::Latin;
    std::size_t m_activeStyleDef = 0;  // its index
    bool m_initialised = false;
};
