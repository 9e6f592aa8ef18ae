#pragma once

#include <string>

#include "engine/objects/component.h"

namespace engine {

// Something drawn on the canvas. What changed since it was last built is marked, so that only that is built again.
class Graphic : public Component {
public:
    static void Describe(TypeBuilder<Graphic>& type);

    Color GetColor() const { return m_color; }
    void SetColor(Color color);

    void MarkLayout() { m_layoutMarked = true; }
    void MarkVertices() { m_verticesMarked = true; }
    void MarkMaterial() { m_materialMarked = true; }
    void MarkAll();
    bool IsLayoutMarked() const { return m_layoutMarked; }
    bool AreVerticesMarked() const { return m_verticesMarked; }
    bool IsMaterialMarked() const { return m_materialMarked; }
    void ClearMarks() { m_layoutMarked = m_verticesMarked = m_materialMarked = false; }

private:
    Color m_color;
    bool m_layoutMarked = false;
    bool m_verticesMarked = false;
    bool m_materialMarked = false;
};

// A text on the canvas.
class TextLabel : public Graphic {
public:
    static void Describe(TypeBuilder<TextLabel>& type);

    const std::string& Text() const { return m_text; }
    void SetText(std::string text);

private:
    std::string m_text;
};

}  // namespace engine
