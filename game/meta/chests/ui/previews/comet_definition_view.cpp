/*
 * Offers the looks and names of a chest's definition as members that bound texts and images can
 * read. SetBoxType finds the definition and then refreshes the bindings; until one is found, the
 * members give placeholders or empty values.
 */
#include "game/meta/chests/ui/previews/comet_definition_view.h"

void CometDefinitionView::Describe(engine::TypeBuilder<CometDefinitionView>& type) {
    constexpr const char* c_none = "[No CometDefinition]";
    type.Class<DataBindingView>("CometDefinitionView");
    type.Member("Color", [](const CometDefinitionView& view) {
        return view.m_definition ? view.m_definition->Color() : engine::Color();
    });
    type.Member("Name", [](const CometDefinitionView& view) {
        return view.m_definition ? view.m_definition->LocalizedName() : std::string(c_none);
    });
    type.Member("Category", [](const CometDefinitionView& view) {
        return view.m_definition ? view.m_definition->LocalizedCategory() : std::string(c_none);
    });
    type.Member("StringID", [](const CometDefinitionView& view) {
        return view.m_definition ? view.m_definition->NameID() : std::string();
    });
    // Stays empty while no definition is found, even though the type that was asked for is stored.
    type.Member("BoxType",
                [](const CometDefinitionView& view) { return view.m_definition ? view.m_boxType : std::string(); });
    type.Member("PreviewImage", [](const CometDefinitionView& view) {
        return view.m_definition ? view.m_definition->m_previewImage : engine::Ref<engine::Sprite>();
    });
}

void CometDefinitionView::SetBoxType(const std::string& boxType) {
    // The same type isn't looked up twice once it was found, but a failed lookup is tried again on
    // the next call. The bindings refresh either way.
    if (!m_definition || boxType != m_boxType) {
        m_boxType = boxType;
        m_definition = CometDefinition::Get(boxType);
    }
    RefreshBindings();
}
