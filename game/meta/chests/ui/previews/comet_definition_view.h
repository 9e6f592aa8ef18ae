#pragma once

#include <optional>
#include <string>

#include "game/meta/chests/records/comet_definition.h"
#include "game/ui/text/data_binding.h"

// Shows what a kind of chest is called and how it looks.
class CometDefinitionView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<CometDefinitionView>& type);

    void SetBoxType(const std::string& boxType);  // a kind, or the name of a look

private:
    std::string m_boxType;
    std::optional<CometDefinition> m_definition;
};
