#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/shown/materials/name_hash.h"
#include "engine/shown/pictures/texture.h"

namespace engine {

// What one name means to the shaders: a number, vector or colour, a texture, or matrices.
struct ShaderValue {
    NameHash name;
    Vec4 number;
    Ref<Texture> texture;
    bool isTexture = false;  // though there may be none
    std::vector<Matrix4> matrices{};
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
    const ShaderValue* Find(NameHash name) const;  // until the next one is set
    float GetFloat(NameHash name) const { return GetVector(name).x; }
    Vec4 GetVector(NameHash name) const;
    Color GetColor(NameHash name) const;
    Texture* GetTexture(NameHash name) const;

    void SetFloat(NameHash name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetVector(NameHash name, Vec4 value) { FindOrAdd(name).number = value; }
    void SetColor(NameHash name, Color color) { SetVector(name, {color.r, color.g, color.b, color.a}); }
    void SetTexture(NameHash name, Ref<Texture> texture);
    void SetMatrices(NameHash name, std::vector<Matrix4> matrices) { FindOrAdd(name).matrices = std::move(matrices); }
    void Remove(NameHash name);  // as if it was never set
    void Clear() { m_values.clear(); }

protected:
    std::vector<ShaderValue> m_values;  // few: a search is quicker than a table

private:
    ShaderValue& FindOrAdd(NameHash name);
};

// What every shader sees, whatever its material.
ShaderValues& GlobalShaderValues();
void SetGlobalKeyword(std::string_view keyword, bool enabled);
bool IsGlobalKeywordEnabled(std::string_view keyword);

}  // namespace engine
