/*
 * Connects a controller to the five button messages between OnStarted and Finish, and filters them
 * by button. Each message goes through OnAnyButton, which asks ShouldButtonBeProcessed first and
 * calls the virtual answer only for buttons that pass; for the rest it returns false, which leaves
 * the message to others.
 */
#include "game/widgets/controls/button_handler_state.h"

#include <algorithm>
#include <utility>

#include "engine/objects/scene_object.h"
#include "game/core/messages/messaging.h"

void ButtonHandlerState::Describe(engine::TypeBuilder<ButtonHandlerState>& type) {
    type.Class<engine::Component>("ButtonHandlerState");
    ENGINE_FIELDS(m_handleChildButtonsOnly);
}

void ButtonHandlerState::OnStarted() {
    Consume(true);
    // A list from an earlier ScanForChildButtons is kept, even an empty one.
    if (m_handleChildButtonsOnly && !m_buttonsToWatch) ScanForChildButtons();
}

void ButtonHandlerState::Finish() {
    Consume(false);
}

// Adding and removing share one table, so whatever was added is removed with the same message and
// function.
void ButtonHandlerState::Consume(bool consumes) {
    using State = ButtonHandlerState;
    static constexpr std::pair<Messages::ButtonMessage, Answer> c_consumers[] = {
        {Messages::OnButtonClicked, &State::OnAnyButton<&State::OnButtonClicked>},
        {Messages::OnButtonDown, &State::OnAnyButton<&State::OnButtonDown>},
        {Messages::OnButtonUp, &State::OnAnyButton<&State::OnButtonUp>},
        {Messages::OnButtonEnter, &State::OnAnyButton<&State::OnButtonEnter>},
        {Messages::OnButtonExit, &State::OnAnyButton<&State::OnButtonExit>},
    };
    for (const auto& [message, consumer] : c_consumers) {
        if (consumes) {
            Messaging::AddConsumer(message, this, consumer);
        } else {
            Messaging::RemoveConsumer(message, this, consumer);
        }
    }
}

void ButtonHandlerState::ScanForChildButtons() {
    const std::vector<ButtonHandler*> found =
        sceneObject().GetComponentsBelow<ButtonHandler>(engine::Inactive::Include);
    // Replaces the former list, so a new scan also picks up buttons added since.
    m_buttonsToWatch.emplace(found.begin(), found.end());
}

bool ButtonHandlerState::ShouldButtonBeProcessed(const ButtonHandler* handler) const {
    if (!m_handleChildButtonsOnly) return true;
    // In child-only mode no button passes until a scan has been made.
    if (!handler || !m_buttonsToWatch) return false;
    return std::find(m_buttonsToWatch->begin(), m_buttonsToWatch->end(), handler) != m_buttonsToWatch->end();
}
