#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "game/appflow/units/front_end_unit_loader.h"
#include "game/player/catalogue/unit_container_front_end.h"

enum class StageDisplayType { Standard, HomeScreen, GachaScreen };
const engine::EnumTable& EnumTableOf(StageDisplayType);

// One unit on a stage: it owns the model and the loader's reference, and ends both when it ends.
class CharacterStageCharacter {
public:
    CharacterStageCharacter(std::string unitId, StageDisplayType displayType)
        : m_unitId(std::move(unitId)), m_displayType(displayType) {}
    CharacterStageCharacter(const CharacterStageCharacter&) = delete;
    ~CharacterStageCharacter() { Unload(); }

    // Without a bundle, or without room for it, it never gets ready.
    void BeginAsyncLoad(engine::Transform& stageTransform);
    bool Process();  // true once, when it is ready; there may be no model
    void Unload();

    const std::string& UnitId() const { return m_unitId; }
    bool IsSameUnitAs(const CharacterStageCharacter* other) const { return other && other->m_unitId == m_unitId; }
    bool IsLoaded() const;
    UnitContainerFrontEnd* FrontEndUnitContainer() const;
    engine::SceneObject* Instance() const { return m_instance.Get(); }
    void SetRotation(engine::Quat rotation) const;

private:
    void Place(const UnitContainerFrontEnd& unit) const;

    std::string m_unitId;
    StageDisplayType m_displayType;
    engine::Ref<engine::Transform> m_stageTransform;
    engine::Ref<engine::SceneObject> m_instance;
    std::unique_ptr<FrontEndUnitLoader::FrontEndUnitAssetReference> m_reference;
};
