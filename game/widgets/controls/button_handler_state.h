#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/ui/input/button_handler.h"

// Base of controllers that answer buttons by id, from their start until Finish. An answer of true uses the message up.
class ButtonHandlerState : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ButtonHandlerState>& type);

    void SetHandleChildButtonsOnly() { m_handleChildButtonsOnly = true; }
    void SetHandleAllButtons() { m_handleChildButtonsOnly = false; }
    void ScanForChildButtons();  // buttons that come later are not watched
    bool ShouldButtonBeProcessed(const ButtonHandler* handler) const;

    void OnStarted() override;  // an override calls it first
    virtual void Finish();

protected:
    virtual bool OnButtonClicked(const std::string& /*buttonID*/, ButtonHandler* /*button*/) { return false; }
    virtual bool OnButtonDown(const std::string& /*buttonID*/, ButtonHandler* /*button*/) { return false; }
    virtual bool OnButtonUp(const std::string& /*buttonID*/, ButtonHandler* /*button*/) { return false; }
    virtual bool OnButtonEnter(const std::string& /*buttonID*/, ButtonHandler* /*button*/) { return false; }
    virtual bool OnButtonExit(const std::string& /*buttonID*/, ButtonHandler* /*button*/) { return false; }

private:
    using Answer = bool (ButtonHandlerState::*)(const std::string&, ButtonHandler*);

    template <Answer answer>
    bool OnAnyButton(const std::string& buttonID, ButtonHandler* button) {
        return ShouldButtonBeProcessed(button) && (this->*answer)(buttonID, button);
    }
    void Consume(bool consumes);

    bool m_handleChildButtonsOnly = false;
    std::optional<std::vector<engine::Ref<ButtonHandler>>> m_buttonsToWatch;
};
