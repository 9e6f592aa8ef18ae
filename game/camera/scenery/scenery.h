#pragma once

#include <map>
#include <string>

#include "engine/objects/component.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/models/mesh.h"

// Colours by name. A file that extends another names only those that differ.
struct SceneryPaints {
    std::map<std::string, engine::Color> colors;
};
template <>
struct engine::FieldKind<SceneryPaints> : engine::PlainField<SceneryPaints> {
    static void Load(const ContentNode& node, SceneryPaints& paints, Loading& loading);
};

// The root of what surrounds a battle. The ground and the props below it name their colours from its paints, so that
// another environment is this one with other paints, another sun and other props.
class Scenery : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Scenery>& type);

    bool HasPaint(const std::string& name) const { return name.empty() || m_paints.colors.contains(name); }
    engine::Color Paint(const std::string& name) const;  // white for one that it lacks
    engine::Material* SharedMaterial() const { return m_material.Get(); }

private:
    SceneryPaints m_paints;
    engine::Ref<engine::Material> m_material;
};

// A part of the scenery that becomes one flat-shaded mesh on its object when it is created. It lies at the scenery's
// origin. The same content gives the same mesh.
class SceneryPart : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SceneryPart>& type);

    virtual std::vector<std::string> PaintsUsed() const = 0;
    const Scenery* Root() const;  // none: nothing is built

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    virtual void Build(const Scenery& scenery, engine::Mesh& mesh) const = 0;

private:
    bool m_castsShadows = true;
    engine::Ref<engine::Mesh> m_mesh;
};

namespace SceneryNoise {

float At(int x, int y, int z);                  // from -1 to 1, unlike its neighbours
float Rolling(engine::Vec2 place, float size);  // from -1 to 1, with hills about that far apart
engine::Color32 Shaded(engine::Color color, float brightness);

}  // namespace SceneryNoise
