#pragma once

#include <optional>
#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"
#include "game/core/text/date_time_helper.h"

// Shows or hides an object once less than some hours are left. After the end it stays as it is.
class HideByTimeRemaining : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HideByTimeRemaining>& type);

    enum class Mode { ShowAfterATime, HideAfterATime };
    friend const engine::EnumTable& EnumTableOf(Mode);

    bool SetEndTime(QM::DateTime endTime);  // refused without the server's clock, and for an end that has come

    void OnUpdate() override { RefreshVisibility(false); }

private:
    void RefreshVisibility(bool force);

    engine::Ref<engine::SceneObject> m_hideRoot;
    Mode m_hideMode = Mode::ShowAfterATime;
    float m_hoursFromEnd = 0;

    std::optional<QM::DateTime> m_endTime;  // while it runs
    bool m_thresholdCrossed = false;
};

// Shows its objects in turn. Until the first change they are as the template has them.
class TimedObjectCycle : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TimedObjectCycle>& type);

    void OnEnabled() override;
    void OnUpdate() override;

private:
    std::vector<engine::Ref<engine::SceneObject>> m_objects;
    float m_timeDelay = 6;  // seconds

    std::size_t m_currentIndex = 0;
    float m_timeCounter = 0;
};
