#pragma once

#include <functional>
#include <queue>
#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "game/core/services/singleton.h"

namespace QM {

struct QueuedAssert {
    std::string m_info;
    std::string m_callStack;
    std::string m_type;
    bool m_isException = false;
};

// Shows errors over the game, one at a time, and the counters beside them.
class OnScreenDebug : public Singleton<OnScreenDebug> {
public:
    static void Describe(engine::TypeBuilder<OnScreenDebug>& type);

    // Hears of every error that counts: each one, or each distinct one, as the build configuration says.
    using OnScreenDebugCallback = std::function<void(const std::string& info, const std::string& callStack,
                                                     const std::string& errorType, bool exception)>;
    static void SetOnScreenDebugCallback(OnScreenDebugCallback osdCallback);  // in the place of the one before

    // At the start, and at each reload: then every error is a new one again.
    static void Init();

    // What is raised while one of these is at work is left out: it would come round again.
    void DisplayAssert(const std::string& info, const std::string& callStack, const std::string& assertType);
    void DisplayException(const std::string& info, const std::string& callStack);
    void DismissAssert();  // shows the next
    void DismissAll();
    static void ToggleCounters();
    void RefreshCounterVisibility();

    void OnCreated() override;

private:
    static constexpr const char* k_templateLocation = "OnScreenDebug/[QM.OnScreenDebug]";
    static constexpr std::size_t k_maxAssertsQueued = 10;  // with the one on show

    static void ListenForErrors();
    void Display(const std::string& key, const QueuedAssert& error, const std::string& toldType);
    void Show(const QueuedAssert& error);
    void UpdateTitle();

    engine::Ref<engine::SceneObject> m_assertRoot;
    engine::Ref<engine::TextLabel> m_assertInfo, m_assertCallStack, m_assertTitle;
    engine::Color m_assertColor, m_exceptionColor;
    std::vector<engine::Ref<engine::Image>> m_colourables;
    engine::Ref<engine::SceneObject> m_counterRoot;

    std::queue<QueuedAssert> m_assertQueue;
    bool m_isException = false;
    std::string m_type = "UNKNOWN";
};

}  // namespace QM
