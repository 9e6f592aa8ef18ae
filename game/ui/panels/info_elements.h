#pragma once

#include <functional>
#include <string>

#include "engine/canvas/image.h"
#include "game/ui/panels/revealable_element.h"

class UIButton_Base;
class UIText;

// One kind of line of an info panel: hidden as a template, and copied for each line of its kind.
class UIInfoElement_Base : public RevealableUIElement {
public:
    static void Describe(engine::TypeBuilder<UIInfoElement_Base>& type);

    void HideAsTemplate(engine::SceneObject* newParent);
};

class UIInfoElement_Text : public UIInfoElement_Base {
public:
    static void Describe(engine::TypeBuilder<UIInfoElement_Text>& type);

    void Populate(const std::string& text);

private:
    engine::Ref<UIText> m_text;
};

class UIInfoElement_Image : public UIInfoElement_Base {
public:
    static void Describe(engine::TypeBuilder<UIInfoElement_Image>& type);

    void Populate(engine::Ref<engine::Sprite> sprite) { m_image->SetSprite(sprite); }

private:
    engine::Ref<engine::Image> m_image;
};

class UIInfoElement_DesiredHeight : public UIInfoElement_Base {
public:
    static void Describe(engine::TypeBuilder<UIInfoElement_DesiredHeight>& type);

    void Populate(float space);

private:
    engine::Ref<engine::LayoutElement> m_layout;
};

class UIInfoElement_Button : public UIInfoElement_Base {
public:
    static void Describe(engine::TypeBuilder<UIInfoElement_Button>& type);

    void Populate(const std::string& text, std::function<void()> clickHandler);

private:
    engine::Ref<UIButton_Base> m_button;
};

// Has nothing to fill in: a space that expands, for one.
class UIInfoElement_Static : public UIInfoElement_Base {
public:
    static void Describe(engine::TypeBuilder<UIInfoElement_Static>& type);
};
