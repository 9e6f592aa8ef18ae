#pragma once

#include "engine/objects/component.h"

// Slows a battle down while a lesson speaks, down to a standstill if it is asked to, and brings it back. One at a time
// drives the game's time: a second one holds the first, which goes on when the second has finished.
class TutorialTimeSlower : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TutorialTimeSlower>& type);

    // Times are seconds of real time.
    struct Data {
        static void Describe(engine::TypeBuilder<Data>& type);

        float RampDownTime = 1;
        float TimeScale = 0.5f;  // of the hold; never faster than time runs already
        float HoldTime = 3;
        bool GotoZeroScale = true;  // after the hold, until it is aborted; else back to normal
        float RampToZeroTime = 3;
        float RampToNormalTime = 1;
    };

    enum class States { Inactive, RampToHold, Hold, RampToZero, ZeroTimescale, RampToNormal, Finished };

    void Setup(const Data& data) { m_data = data; }
    void Begin();  // nothing while it is active
    void Abort(bool immediate);
    void AbortImmediate();
    void AbortUsingRamp() { Enter(States::RampToNormal); }

    States State() const { return m_state; }
    bool IsActive() const { return m_state != States::Inactive && m_state != States::Finished; }

    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void Enter(States state);
    void HandOver();
    TutorialTimeSlower* HeldBy() const;

    Data m_data;
    States m_state = States::Inactive;
    double m_startTime = 0;
    double m_holdStartTime = 0;
    double m_holdEndTime = 0;
    double m_zeroScaleTime = 0;
    double m_backToNormalTime = 0;
    float m_referenceTimeScale = 1;  // in force when it has finished
    engine::Ref<TutorialTimeSlower> m_onHoldTimeSlower;
    bool m_pendingAbort_Ramp = false;  // these came while it was on hold
    bool m_pendingAbort_Immediate = false;

    static inline engine::Ref<TutorialTimeSlower> s_activeTimeSlower;
};
