#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/types/type_info.h"

// What a kind of chest is called, and its picture.
struct CometDefinition {
    static void Describe(engine::TypeBuilder<CometDefinition>& type);

    // Of a kind, or of a look by its name. The fallback for one that isn't listed.
    static const CometDefinition& Get(const std::string& boxType);

    const std::string& BoxType() const { return m_boxType; }
    engine::Color Color() const { return m_color; }
    const std::string& NameID() const { return m_nameId; }
    engine::Sprite* PreviewImage() const { return m_previewImage.Get(); }
    std::string LocalizedName() const;
    std::string LocalizedCategory() const;

    std::string m_boxType;
    engine::Color m_color;
    std::string m_nameId = "STR_COMET_NAME_FALLBACK";
    std::string m_categoryId = "STR_COMET_NAME_FALLBACK";
    engine::Ref<engine::Sprite> m_previewImage;
};

// All of them: "CometDefinitions" among the resources.
class CometDefinitionsData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<CometDefinitionsData>& type);

    std::string m_periodicFreeBoxTypeName = "PeriodicFree";
    std::vector<CometDefinition> m_definitions;
    CometDefinition m_fallback;
};
