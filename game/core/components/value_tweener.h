#pragma once

namespace QM {

// Progress from 0 to 1, and back, over a time. Its owner calls Update each frame.
class ValueTweener {
public:
    explicit ValueTweener(float duration = 1, bool loop = false, bool bounce = false) { Setup(duration, loop, bounce); }

    void Setup(float duration, bool loop, bool bounce);  // leaves value and direction

    void Start();
    void Start(float newDuration);
    void Stop();
    void Reset() { Stop(); }
    void Reverse() { m_change = -m_change; }
    void Forward();
    void Backward();

    void Update(bool realTime);  // else game time
    void BounceLoopStop();       // what happens at an end

    bool IsActive() const { return m_change != 0; }
    float GetValue() const { return m_value; }
    float GetChange() const { return m_change; }

private:
    float m_value = 0;
    float m_change = 0;  // a second; 0 while stopped
    float m_rate = 1;
    bool m_loop = false;
    bool m_bounce = false;
};

}  // namespace QM
