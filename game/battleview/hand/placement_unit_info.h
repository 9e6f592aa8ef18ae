#pragma once

#include <optional>
#include <string>

#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/timeline.h"
#include "game/battleview/hand/card.h"
#include "game/match/players/player_deck.h"
#include "game/sim/commands/action.h"

// Tells what the selected card will place. It changes its contents only while it is out of sight.
class HUDPlacementUnitInfo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDPlacementUnitInfo>& type);

    void Show(const PlayerDeck::CardSlot* card);  // in each frame; none: no card is selected

    void OnCreated() override;
    void OnUpdate() override;

private:
    struct Request {
        engine::Ref<LockstepAction> action;
        std::string unitId;
        std::string name;
        bool isAbility = false;
        int level = 1;
    };
    static constexpr float c_minDisplayTime = 0.75f;

    void Display(const Request& request);

    engine::Ref<engine::TextLabel> m_unitName;
    engine::Ref<engine::TextLabel> m_unitLevel;
    engine::Ref<engine::SceneObject> m_levelQualityRoot;
    engine::Ref<engine::TimelinePlayer> m_playableDirector;
    float m_tweenRate = 6;
    engine::Ref<HUDCard> m_card;

    engine::Ref<LockstepAction> m_currentlyDisplayedAction;
    std::optional<Request> m_requested;
    float m_tweenValue = 0;
    float m_displayTime = 0;
    bool m_show = false;
};
