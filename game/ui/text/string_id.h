#pragma once

#include <string>
#include <vector>

#include "engine/canvas/text_label.h"
#include "game/core/components/cached_component.h"
#include "game/core/text/text.h"
#include "game/core/text/text_styles_and_fonts.h"

// Fills a label with the text of an id when it is created. A label that code fills has none.
class UIStringID : public QM::CachedComponent, public QM::StringIdLabel {
public:
    static void Describe(engine::TypeBuilder<UIStringID>& type);
    static void RefreshAll();  // the active ones of all scenes

    // A disabled one keeps these two for later.
    const std::string& StringID() const { return m_stringID; }
    void SetStringID(std::string stringID);
    const std::string& TextBlock() const { return m_textBlock; }
    void SetTextBlock(std::string textBlock);

    // For "{0}" and "{1}". A new one shows at once, disabled or not.
    std::string Value1() const { return ValueAt(0); }
    void SetValue1(std::string value) { SetValueAt(0, std::move(value)); }
    std::string Value2() const { return ValueAt(1); }
    void SetValue2(std::string value) { SetValueAt(1, std::move(value)); }

    engine::TextLabel* TextObject() const { return m_textObject.Get(); }
    void SetTextObject(engine::Ref<engine::TextLabel> label) { m_textObject = label; }
    bool LinkToTextObject();  // without one it takes the label on its object; false when there is none

    virtual void RefreshTextFromStringID(bool force);
    bool EditorRefreshTextFromStringID();  // false when the text or its block is missing
    void RefreshText(bool force) final { RefreshTextFromStringID(force); }

    void OnCreated() override;

private:
    std::string ValueAt(std::size_t index) const { return index < m_values.size() ? m_values[index] : std::string(); }
    void SetValueAt(std::size_t index, std::string value);

    std::string m_stringID = "STR_UNKNOWN";
    std::string m_textBlock = QM::Text::c_mainBlock;
    bool m_doNotLocalize = false;
    engine::Ref<engine::TextLabel> m_textObject;
    std::vector<std::string> m_values;
};
