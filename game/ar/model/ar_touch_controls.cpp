/*
 * Tells the engine about the touch controls, whose one described field is the object they control.
 */
#include "game/ar/model/ar_touch_controls.h"

void ARTouchControls::Describe(engine::TypeBuilder<ARTouchControls>& type) {
    type.Class<engine::Component>("ARTouchControls");
    type.Field("m_controlledObject", &ARTouchControls::m_controlledObject);
}
