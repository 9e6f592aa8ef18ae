/*
 * Offers one call for each kind of line in an info panel. Each Add method copies its template
 * through CreateTemplateInstance, which places the copy below the panel and cues its reveal, and
 * then fills in the copy where there is something to fill in. The template for a kind must be set
 * before its Add method is called, because the reference is dereferenced at once.
 */
#pragma once

#include <vector>

#include "engine/canvas/layout_group.h"
#include "game/ui/panels/info_elements.h"

// Base of a panel that code fills line by line, from templates; the lines appear one after the other. It lies beside
// the row or column that places them.
class UIInfoPanel_QM : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<UIInfoPanel_QM>& type);

    void AddTitle(const std::string& title) { CreateTemplateInstance(*m_titleTemplate).Populate(title); }
    void AddSubtitle(const std::string& title) { CreateTemplateInstance(*m_subtitleTemplate).Populate(title); }
    void AddBodyText(const std::string& text) { CreateTemplateInstance(*m_bodyTextTemplate).Populate(text); }
    void AddImage(engine::Ref<engine::Sprite> sprite) { CreateTemplateInstance(*m_imageTemplate).Populate(sprite); }
    void AddProminentButton(const std::string& text, std::function<void()> clickHandler);
    void AddNormalButton(const std::string& text, std::function<void()> clickHandler);
    void AddExpandingSpace() { CreateTemplateInstance(*m_expandingSpace); }
    void AddFixedSpace(float size) { CreateTemplateInstance(*m_fixedSpace).Populate(size); }

    // Read when a line is added, so lines that are already cued keep their delay.
    void SetBaseRevealDelay(float delay) { m_baseTweenDelay = delay; }
    void SetSpacing(float spacing);
    void ClearContentAndReset();  // the spacing, too

    void OnCreated() override;

protected:
    template <class Element>
    Element& CreateTemplateInstance(const Element& templateToClone) {
        // The copy's parent is the panel itself and not the holder of the templates, so the layout
        // group can place it.
        Element& element = engine::Instantiate(templateToClone, &sceneObject());
        // Activates the copy and starts its tweener before the caller's Populate runs. Content
        // must therefore not be expected in OnInit.
        Reveal(element);
        return element;
    }

private:
    void Reveal(UIInfoElement_Base& element);

    float m_baseTweenDelay = 0;
    // Added once more for each line already shown.
    float m_itemRevealStaggerTime = 0.1f;
    engine::Ref<UIInfoElement_Text> m_titleTemplate, m_subtitleTemplate, m_bodyTextTemplate;
    engine::Ref<UIInfoElement_Image> m_imageTemplate;
    engine::Ref<UIInfoElement_Static> m_expandingSpace;
    engine::Ref<UIInfoElement_DesiredHeight> m_fixedSpace;
    engine::Ref<UIInfoElement_Button> m_prominentButton, m_normalButton;
    // The templates that OnCreated hides and moves away. One that is missing here stays visible
    // where it was placed, even if a field above refers to it.
    std::vector<engine::Ref<UIInfoElement_Base>> m_allTemplates;

    engine::Ref<engine::LineLayoutGroup> m_layoutGroup;
    float m_initialLayoutSpacing = 0;
    // In the order they were added. Its size is the number of stagger steps for the next line.
    std::vector<engine::Ref<UIInfoElement_Base>> m_shownInfo;
};
