/*
 * Makes, loads, copies and switches materials. The shader is held by name only: New and Make
 * accept whatever name they get, while a material from content has its name looked up in Check
 * once the fields are loaded.
 */
#include "engine/shown/materials/material.h"

#include <algorithm>

#include "engine/shown/materials/shader_source.h"
#include "engine/shown/new_asset.h"

namespace engine {

void Material::Describe(TypeBuilder<Material>& type) {
    type.Class<Asset>("Material");
    type.Field("shader", &Material::m_shader);
    type.Field("values", &Material::m_values);
    type.Field("keywords", &Material::m_keywords);
    type.Field("textureOffset", &Material::m_textureOffset);
    type.Field("textureScale", &Material::m_textureScale);
    type.Field("renderQueue", &Material::m_renderQueue);
    type.AfterLoad(&Material::Check);
}

Material& Material::New(std::string shader) {
    // The shader's name serves as the asset's name too, so it must be used here before the next
    // line moves it away.
    Material& material = NewAsset<Material>(shader);
    material.m_shader = std::move(shader);
    material.StartWhite();
    return material;
}

std::unique_ptr<Material> Material::Make(std::string shader) {
    std::unique_ptr<Material> material = MakeAsset<Material>(shader);
    material->m_shader = std::move(shader);
    material->StartWhite();
    return material;
}

void Material::Check() {
    StartWhite();
    if (!m_shader.empty() && !ShaderSource::Find(m_shader)) throw Error("there is no shader \"" + m_shader + "\"");
}

// A colour never set would read as four zeros, alpha included. One that the content gave is kept.
void Material::StartWhite() {
    if (!Has("_Color")) SetMainColor({});
}

bool Material::IsKeywordEnabled(std::string_view keyword) const {
    return std::find(m_keywords.begin(), m_keywords.end(), keyword) != m_keywords.end();
}

void Material::SetKeyword(std::string_view keyword, bool enabled) {
    if (enabled == IsKeywordEnabled(keyword)) return;
    if (enabled) {
        m_keywords.emplace_back(keyword);
    } else {
        // Removes every copy, so a keyword that the content lists twice is off as well.
        std::erase(m_keywords, keyword);
    }
}

std::unique_ptr<Material> Material::Copy() const {
    std::unique_ptr<Material> copy = MakeAsset<Material>(Name());
    // Assigns the shader values alone, not the Asset part. The members of Material follow one by
    // one, so a new one has to be added here too.
    static_cast<ShaderValues&>(*copy) = *this;
    copy->m_shader = m_shader;
    copy->m_keywords = m_keywords;
    copy->m_textureOffset = m_textureOffset;
    copy->m_textureScale = m_textureScale;
    copy->m_renderQueue = m_renderQueue;
    return copy;
}

}  // namespace engine
