#pragma once

#include "engine/canvas/layout_group.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"

namespace Messages {
inline constexpr QM::Message<> OnDirtyConfigurableLayouts{"OnDirtyConfigurableLayouts"};  // marks every enabled group
}

// A layout group that can freeze a few frames after it was marked, so that a large list costs nothing while it stands.
// Whoever changes the children of a frozen one marks it.
template <class Group>
class ConfigurableLayout : public Group {
public:
    void MarkDirty() {
        ResetFrameCount();
        this->MarkForRebuild();
    }

    void ResetFrameCount() {
        m_frameCount = 0;
        m_layoutEnabled = true;
    }

    void OnEnabled() override {
        Group::OnEnabled();
        ResetFrameCount();
        m_listening.To(Messages::OnDirtyConfigurableLayouts, this, &ConfigurableLayout::MarkDirty);
    }

    void OnStarted() override { ResetFrameCount(); }

    void OnUpdate() override {
        if (!m_disableAfterFrames || !m_layoutEnabled || ++m_frameCount < m_framesBeforeDisable) return;
        m_layoutEnabled = false;
        if (m_disableComponent) this->SetEnabled(false);
    }

    // Without the group's own step, which would ask for one more layout.
    void OnDisabled() override { m_listening.Stop(); }

protected:
    template <class Derived>
    static void DescribeAs(engine::TypeBuilder<Derived>& type, std::string name) {
        type.template Class<Group>(std::move(name));
        ENGINE_FIELDS(m_disableAfterFrames, m_disableComponent, m_framesBeforeDisable);
    }

    bool LaysOut() const { return m_layoutEnabled; }

private:
    bool m_disableAfterFrames = false;
    bool m_disableComponent = false;  // when it freezes
    int m_framesBeforeDisable = 5;

    int m_frameCount = 0;
    bool m_layoutEnabled = true;
    QM::Listening m_listening;
};

class ConfigurableGridLayoutGroup : public ConfigurableLayout<engine::GridLayoutGroup> {
public:
    static void Describe(engine::TypeBuilder<ConfigurableGridLayoutGroup>& type);

    void CalculateHorizontalInputs() override;
    void CalculateVerticalInputs() override;
    void PlaceHorizontally() override;
    void PlaceVertically() override;
};

// Frozen, these two still size their children across the line.
class ConfigurableHorizontalLayoutGroup : public ConfigurableLayout<engine::HorizontalLayoutGroup> {
public:
    static void Describe(engine::TypeBuilder<ConfigurableHorizontalLayoutGroup>& type);

    void CalculateHorizontalInputs() override;
    void PlaceHorizontally() override;
};

class ConfigurableVerticalLayoutGroup : public ConfigurableLayout<engine::VerticalLayoutGroup> {
public:
    static void Describe(engine::TypeBuilder<ConfigurableVerticalLayoutGroup>& type);

    void CalculateVerticalInputs() override;
    void PlaceVertically() override;
};
