#pragma once

#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "game/core/messages/listening.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/tweenable.h"

// A line of a lesson, by the id of its text. It hears requests only while it is enabled, and makes room while what
// needs its place is in sight.
class FTUE_TooltipBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FTUE_TooltipBase>& type);

    void ShowTooltip(const std::string& stringID);
    void HideTooltip();

    void OnCreated() override { m_rootTween->Skip(ITweenable::Direction::Reverse); }
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void Appear();
    void Disappear();
    virtual const QM::Message<std::string>& ShowMessage() const = 0;
    virtual const QM::Message<>& HideMessage() const = 0;

    engine::Ref<Tweenable_Base> m_rootTween;  // shown at its end
    engine::Ref<UIText> m_labelText;
    std::vector<std::string> m_makesRoomFor;  // tags

    bool m_isSaid = false;
    bool m_makesRoom = false;
    QM::Listening m_listening;
};

// Beside the card that a deck lesson speaks of.
class FTUE_Tooltip : public FTUE_TooltipBase {
public:
    static void Describe(engine::TypeBuilder<FTUE_Tooltip>& type);

private:
    const QM::Message<std::string>& ShowMessage() const override;
    const QM::Message<>& HideMessage() const override;
};

// What Brugnarr says while one plays.
class FTUE_Tooltip_Large : public FTUE_TooltipBase {
public:
    static void Describe(engine::TypeBuilder<FTUE_Tooltip_Large>& type);

private:
    const QM::Message<std::string>& ShowMessage() const override;
    const QM::Message<>& HideMessage() const override;
};
