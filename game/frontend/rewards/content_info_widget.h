#pragma once

#include <string>

#include "engine/objects/component.h"
#include "engine/types/enum_table.h"
#include "game/ui/text/ui_text.h"

// Base of the small widgets that say what a chest, a pack or another reward holds: a line, and perhaps another below.
class ContentInfoWidget : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ContentInfoWidget>& type) {
        type.Class<engine::Component>("ContentInfoWidget");
        ENGINE_FIELDS(m_mainText, m_secondaryText);
    }

    // What stands before the number.
    enum class XFormat { NoX, JustX, XWithSpace, SmallX, SmallXWithSpace, Plus, PlusWithSpace, SmallXLow };
    friend const engine::EnumTable& EnumTableOf(XFormat) {
        static constexpr engine::EnumMember members[] = {
            {"NoX", 0},  {"JustX", 1},         {"XWithSpace", 2}, {"SmallX", 3}, {"SmallXWithSpace", 4},
            {"Plus", 5}, {"PlusWithSpace", 6}, {"SmallXLow", 7}};
        static constexpr engine::EnumTable table{"ContentInfoWidget.XFormat", members};
        return table;
    }

protected:
    static std::string MarkOf(XFormat format);

    void SetMainText(const std::string& text) const;
    void SetAndShowSubtitle(const std::string& text) const;  // an empty one hides it
    void HideSubtitle() const { SetAndShowSubtitle({}); }

private:
    engine::Ref<UIText> m_mainText, m_secondaryText;
};
