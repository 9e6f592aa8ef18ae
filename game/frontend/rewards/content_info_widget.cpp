/*
 * Holds the text handling shared by the reward widgets: a mark for the main line, and a second
 * line that vanishes when empty. Templates may lack either text.
 */
#include "game/frontend/rewards/content_info_widget.h"

#include <array>

std::string ContentInfoWidget::MarkOf(XFormat format) {
    // Indexed by the value of XFormat, so the order must follow the enum: SmallX is 3 and takes
    // the fourth entry. A value past the end makes at() throw.
    static constexpr std::array c_marks{"",
                                        "x",
                                        "<cspace=0.4em>x</cspace>",
                                        "<size=80%><voffset=0.2em>x</voffset></size>",
                                        "<size=80%><voffset=0.2em><cspace=0.4em>x</cspace></voffset></size>",
                                        "+",
                                        "<cspace=0.4em>+</cspace>",
                                        "<size=80%>x</size>"};
    return c_marks.at(static_cast<std::size_t>(format));
}

void ContentInfoWidget::SetMainText(const std::string& text) const {
    if (m_mainText) m_mainText->SetText(text);
}

void ContentInfoWidget::SetAndShowSubtitle(const std::string& text) const {
    if (!m_secondaryText) return;
    if (!text.empty()) m_secondaryText->SetText(text);
    m_secondaryText->sceneObject().SetActive(!text.empty());
}
