#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/shown/motion/animator.h"
#include "game/core/messages/listening.h"
#include "game/frontend/stage/character.h"
#include "game/player/catalogue/deck_data.h"

// Shows one unit's model, loaded without blocking, and tells "OnCharacterStageLoaded" when it stands. At home it shows
// the equipped general by itself.
class CharacterStage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CharacterStage>& type);

    using StageDisplayType = ::StageDisplayType;

    struct PerUnitOverride {
        static void Describe(engine::TypeBuilder<PerUnitOverride>& type);

        std::string UnitId;
        float Scale = 1;
        engine::Vec3 Offset;
    };

    // The model of another unit always goes at once; that of the same one stays, and is announced again.
    void DisplayCharacter(const std::string& unitId, bool unloadCurrent);
    void UnloadCharacters();
    bool IsLoadingCharacter() const { return m_requested || m_loading; }
    StageDisplayType DisplayType() const { return m_displayType; }

    // None while nothing is loaded.
    engine::SceneObject* GetStagedCharacter() const { return m_loaded ? m_loaded->Instance() : nullptr; }
    UnitContainerFrontEnd* GetLoadedUnitContainer() const {
        return m_loaded ? m_loaded->FrontEndUnitContainer() : nullptr;
    }
    engine::Transform* GetLoadedCharacterTransform() const;
    std::vector<engine::Animator*> GetLoadedAnimators() const;

    void CacheCurrentCharTransformData();  // the next model stands where this one does

    void OnEnabled() override;
    void OnStarted() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { UnloadCharacters(); }

private:
    struct Placement {
        engine::Vec3 position;
        engine::Quat rotation;
    };

    bool ShouldStageGeneral() const;
    engine::Routine StageGeneral(std::string generalId);
    void OnDeckChanged(const DeckData* deck, DeckData::Source source);
    void BeginLoad();
    void FinishLoad();
    void Announce();
    void ShowSpinners(bool shown) const;

    std::vector<PerUnitOverride> m_perUnitOverrides;
    engine::Ref<engine::Transform> m_stageTransform;  // else its own
    std::vector<engine::Ref<engine::SceneObject>> m_loadingSpinners;
    StageDisplayType m_displayType = StageDisplayType::Standard;
    engine::Ref<engine::Transform> m_shadowPlane;  // in AR

    std::string m_requestedUnitId;
    std::unique_ptr<CharacterStageCharacter> m_requested, m_loading, m_loaded;
    bool m_needToRefreshGeneral = false;
    engine::RoutineHandle m_generalRoutine;
    engine::Vec3 m_initialScale, m_initialPosition;
    std::optional<Placement> m_placementToRestore;
    QM::Listening m_listening;
};
