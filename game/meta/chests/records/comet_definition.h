#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"

// What a kind of chest is called.
struct CometDefinition {
    static void Describe(engine::TypeBuilder<CometDefinition>& type);

    static const CometDefinition& Get(const std::string& boxType);  // the fallback for one that isn't listed
    std::string LocalizedName() const;

    std::string m_boxType;
    std::string m_nameId = "STR_COMET_NAME_FALLBACK";
};

// All of them: "CometDefinitions" among the resources.
class CometDefinitionsData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<CometDefinitionsData>& type);

    std::vector<CometDefinition> m_definitions;
    CometDefinition m_fallback;
};
