#pragma once

#include <string_view>

#include "engine/objects/scene_object.h"
#include "game/core/services/installed.h"
#include "game/core/services/module_log.h"

class AIDefinition;
class Player_AIControlled;

// What decides for a computer-controlled player. It lies on the player's object, which ticks it every rendered frame.
class ArtificialIntelligenceBase : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ArtificialIntelligenceBase>& type);

    virtual void Init(Player_AIControlled& aiPlayer, AIDefinition& aiDef);  // for one match
    virtual void Tick(float timeStep) = 0;

    bool IsInitialised() const { return m_initialised; }
    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled) { m_enabled = enabled; }
    Player_AIControlled& AIPlayer() const { return *m_player; }
    const AIDefinition& AIDef() const { return *m_aiDef; }

    void WriteModuleLogMessage(std::string_view message, QM::LogLevel logLevel = QM::LogLevel::Info) const;

private:
    Player_AIControlled* m_player = nullptr;
    engine::Ref<AIDefinition> m_aiDef;
    bool m_initialised = false;
    bool m_enabled = false;
};
