/*
 * Holds a text and an alignment for an object, both described to the engine as fields; there are
 * setters for the alignment, and no method hands either value back.
 */
#pragma once

#include <string>

#include "engine/canvas/layout_group.h"

// A designer's note on an object. The game never reads it.
class Description : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Description>& type) {
        type.Class<engine::Component>("Description");
        ENGINE_FIELDS(m_message, m_alignment);
    }

    void SetLeftAlign() { m_alignment = engine::Alignment::MiddleLeft; }
    void SetCenterAlign() { m_alignment = engine::Alignment::MiddleCenter; }
    void SetRightAlign() { m_alignment = engine::Alignment::MiddleRight; }

private:
    std::string m_message = "Click here to add description";
    // None of the setters leads back to this value; they choose from the middle row.
    engine::Alignment m_alignment = engine::Alignment::UpperLeft;
};
