/*
 * Gives content a random place between 0 and 1 to read, and describes a gradient and its texture
 * as plain fields.
 */
#include "game/widgets/display/bars/gradients.h"

#include "game/core/utilities/presentation_random.h"

void GradientProgressPicker::Describe(engine::TypeBuilder<GradientProgressPicker>& type) {
    type.Class<engine::Component>("GradientProgressPicker");
    ENGINE_FIELDS(m_gradientProgressValue);
    type.Operation("RandomiseProgressValue", &GradientProgressPicker::RandomiseProgressValue);
}

void GradientProgressPicker::RandomiseProgressValue() {
    // Overwrites the value that content may have set; it then holds until the next call.
    m_gradientProgressValue = QM::PresentationRandom().Range(0.0f, 1.0f);
}

void GradientCreator::Describe(engine::TypeBuilder<GradientCreator>& type) {
    type.Class<engine::Component>("GradientCreator");
    ENGINE_FIELDS(m_textureProp, m_gradient);
}
