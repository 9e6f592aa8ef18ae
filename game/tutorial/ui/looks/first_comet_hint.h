#pragma once

#include "engine/objects/object.h"
#include "game/core/messages/listening.h"
#include "game/core/services/provider.h"

class FTUE_ButtonHighlight;

// With the training's end home is full at once. A hand at the free comet shows where to begin, for some seconds in
// which home is at rest: the gift of welcome and all else that comes by itself goes before it.
class FirstCometHint : public QM::Provider<FirstCometHint> {
public:
    static void Describe(engine::TypeBuilder<FirstCometHint>& type);

    static constexpr const char* c_tag = "WaitingFreeComet";  // no hand where none waits

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override { TakeHandAway(); }
    void OnCreated() override;

private:
    void OnTrainingCompleted(const std::string& /*text*/) { m_isDue = true; }
    void TakeHandAway();

    bool m_isDue = false;
    float m_atRestSince = 0;  // game time
    engine::Ref<FTUE_ButtonHighlight> m_hand;
    QM::Listening m_listening;
};
