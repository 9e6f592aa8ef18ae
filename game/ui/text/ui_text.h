#pragma once

#include "engine/canvas/text_label.h"
#include "game/ui/text/text_style.h"

// The label of the whole interface: its font, sizes and colour come from a style.
class UIText : public engine::TextLabel, public QM::StyledLabel {
public:
    static void Describe(engine::TypeBuilder<UIText>& type);

    // Each setter applies the style anew, unless nothing changes.
    UITextStyle* textStyle() const { return m_textStyle.Get(); }
    void SetTextStyle(engine::Ref<UITextStyle> style) { Restyle(m_textStyle, style); }
    bool useStyleScale() const { return m_useStyleSize; }
    void SetUseStyleScale(bool uses) { Restyle(m_useStyleSize, uses); }
    int styleColorIndex() const { return m_styleColorIdx; }  // below 0: the label keeps its own colour
    void SetStyleColorIndex(int index) { Restyle(m_styleColorIdx, index); }

    void ApplyStyle(bool force) override;  // unforced: only when the style has other sizes now, as for a new language
    void LazyInitFontStyle();              // for who needs the font before the label was ever active

    void OnCreated() override;

private:
    template <class T>
    void Restyle(T& field, const T& value) {
        if (field == value) return;
        field = value;
        ApplyStyle(true);
        MarkPropertiesChanged();
    }
    void ApplySize(const UITextStyleDef& def);
    void ApplyFontStyle(const UITextStyle& style);
    void ApplyColor(const UITextStyleColor& color);

    engine::Ref<UITextStyle> m_textStyle;
    bool m_useStyleSize = true;
    int m_styleColorIdx = -1;

    const UITextStyleDef* m_currentStyleDef = nullptr;  // only ever compared
};
