/*
 * Passes an event to the themed components on an object and below it. Inactive ones are included,
 * so a panel can be dressed before it is shown.
 */
#include "game/meta/events/ui/themes/dress_in_theme.h"

#include "game/meta/events/ui/themes/theme_parts.h"

namespace {

template <class... Parts>
void Populate(engine::SceneObject& root, const GenericEventUIPtr& eventUI) {
    // The argument is a null pointer that only carries the type; the fold below makes one call for
    // each listed type.
    const auto populate = [&]<class Part>(Part* /*kind*/) {
        for (Part* const part : root.GetComponentsBelow<Part>(engine::Inactive::Include))
            part->PopulateFromGenericEvent(eventUI);
    };
    (populate(static_cast<Parts*>(nullptr)), ...);
}

}  // namespace

void DressInTheme(engine::SceneObject& root, const GenericEventUIPtr& eventUI) {
    Populate<GenericEventUITint, GenericEventRendererTint, GenericEventUIGradient, GenericEventUIImage>(root, eventUI);
    for (auto* const effects : root.GetComponentsBelow<SpecialEffectsDisplay>(engine::Inactive::Include))
        effects->SetEventUI(eventUI);
    for (auto* const texts : root.GetComponentsBelow<GenericEventUIView>(engine::Inactive::Include))
        texts->SetEventUI(eventUI);
}
