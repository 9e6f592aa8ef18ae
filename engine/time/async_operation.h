#pragma once

namespace engine {

// Something that takes several frames. Routines can wait for it.
class AsyncOperation {
public:
    virtual ~AsyncOperation() = default;

    bool IsDone() const { return m_done; }
    float Progress() const { return m_progress; }  // 0 to 1

    // Scene loads wait at 0.9 while this is off.
    bool AllowsActivation() const { return m_allowActivation; }
    void SetAllowActivation(bool allow) { m_allowActivation = allow; }

protected:
    void SetProgress(float progress) { m_progress = progress; }
    void Finish() {
        m_progress = 1;
        m_done = true;
    }

private:
    float m_progress = 0;
    bool m_done = false;
    bool m_allowActivation = true;
};

}  // namespace engine
