#pragma once

#include "engine/canvas/toggle.h"

// A group that tells which of the toggles among its object's children was switched on.
class BetterToggleGroup : public engine::ToggleGroup {
public:
    static void Describe(engine::TypeBuilder<BetterToggleGroup>& type);

    engine::Toggle* Active() const { return FirstActive(); }
    engine::Event<engine::Toggle*>& OnChange() { return m_onChange; }

    void OnStarted() override;

protected:
    virtual void DoOnChange(engine::Toggle* newactive) { m_onChange.Raise(newactive); }

private:
    engine::Event<engine::Toggle*> m_onChange;
};
