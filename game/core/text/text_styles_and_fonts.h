#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/objects/scene_object.h"
#include "game/core/text/languages.h"

namespace QM {

// How a kind of text looks. The UI framework derives its styles from this.
class TextStyle : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<TextStyle>& type);
    virtual void SelectCharSet(CharSet /*charSet*/) {}

    bool IsPlaceholderObject = false;  // a label with such a style is never styled
    std::string m_fontName = "Body";
    std::string m_fontVariant = "Regular";
};

// A label that wears a style, and one that shows the text of an id: components of the UI framework.
class StyledLabel {
public:
    virtual ~StyledLabel() = default;
    virtual void ApplyStyle(bool force) = 0;
};
class StringIdLabel {
public:
    virtual ~StringIdLabel() = default;
    virtual void RefreshText(bool force) = 0;
};

// Switches all text styles to the characters of the current language.
class TextStylesAndFontsManager {
public:
    static constexpr const char* c_debugFontResourceName = "DebugFont/DebugFont";

    static void SelectCharSet(CharSet charSet);  // nothing when it is the last one selected
    static TextStyle& CreatePlaceholderTextStyle();

    static void ReapplyStyleOnObjects(const std::vector<StyledLabel*>& labels);
    // Inactive ones, too; a root may be none.
    static void ReapplyStyleOnChildren(const engine::SceneObject* root);
    static void ReapplyStyleOnChildren(const std::vector<engine::SceneObject*>& roots);
    static void RefreshTextOnObjects(const std::vector<StringIdLabel*>& labels);
    static void RefreshTextOnChildren(const engine::SceneObject* root);
    static void RefreshTextOnChildren(const std::vector<engine::SceneObject*>& roots);
    static void Debug_ReapplyStylesInScene();
    static void Debug_RefreshStringsInScene();
    static void Debug_LogNumberOfLoadedTextStyles(const std::string& prefix);
};

}  // namespace QM
