#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/shown/name_hash.h"
#include "engine/shown/texture.h"

namespace engine {

// What one name means to the shaders: a number, vector or colour, or a texture.
struct ShaderValue {
    NameHash name;
    Vec4 number;
    Ref<Texture> texture;
};

// In content: an object of names, each with a number, a list of two to four numbers, a colour or a texture.
template <>
struct FieldKind<std::vector<ShaderValue>> : PlainField<std::vector<ShaderValue>> {
    static void Load(const ContentNode& node, std::vector<ShaderValue>& values, Loading& loading);
};

// Values for shaders, by name. What was never set reads as 0, or as no texture.
class ShaderValues {
public:
    bool IsEmpty() const { return m_values.empty(); }
    bool Has(NameHash name) const { return Find(name) != nullptr; }
    float GetFloat(NameHash name) const { return GetVector(name).x; }
    Vec4 GetVector(NameHash name) const;
    Color GetColor(NameHash name) const;
    Texture* GetTexture(NameHash name) const;

    void SetFloat(NameHash name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetVector(NameHash name, Vec4 value) { FindOrAdd(name).number = value; }
    void SetColor(NameHash name, Color color) { SetVector(name, {color.r, color.g, color.b, color.a}); }
    void SetTexture(NameHash name, Ref<Texture> texture) { FindOrAdd(name).texture = texture; }

protected:
    std::vector<ShaderValue> m_values;  // few: a search is quicker than a table

private:
    const ShaderValue* Find(NameHash name) const;
    ShaderValue& FindOrAdd(NameHash name);
};

// What every shader sees, whatever its material.
ShaderValues& GlobalShaderValues();

}  // namespace engine
