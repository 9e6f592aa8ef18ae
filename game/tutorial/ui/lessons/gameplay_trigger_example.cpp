/*
 * Dispatches OnTutorial_TriggerVolumeHit with the id from its described field when a collider
 * enters, without regard to which collider it was.
 */
#include "game/tutorial/ui/lessons/gameplay_trigger_example.h"

#include "game/tutorial/model/tutorial_messages.h"

void TutorialGameplayTriggerExample::Describe(engine::TypeBuilder<TutorialGameplayTriggerExample>& type) {
    type.Class<engine::Component>("TutorialGameplayTriggerExample");
    ENGINE_FIELDS(m_triggerVolumeID);
}

void TutorialGameplayTriggerExample::OnTriggerEnter(engine::Collider& /*other*/) {
    QM::Messaging::Dispatch(Messages::OnTutorial_TriggerVolumeHit, m_triggerVolumeID);
}
