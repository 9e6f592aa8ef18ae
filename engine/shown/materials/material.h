#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/shown/materials/shader_values.h"

namespace engine {

// With this keyword, models and particles are cut to "_ClipRect": left, bottom, right and top in the world.
inline constexpr std::string_view c_clipRectKeyword = "UI_CLIP_RECT";

// How a surface is drawn: a shader, its values, and the variants of it that are switched on. Shared by every renderer
// that refers to it; see Renderer for copies of one's own.
class Material : public Asset, public ShaderValues {
public:
    static void Describe(TypeBuilder<Material>& type);
    static Material& New(std::string shader);                   // white; lives until someone destroys it
    static std::unique_ptr<Material> Make(std::string shader);  // ends with its owner

    const std::string& Shader() const { return m_shader; }

    bool IsKeywordEnabled(std::string_view keyword) const;
    void SetKeyword(std::string_view keyword, bool enabled);

    // The main colour and texture, and how the texture lies on the surface.
    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(Color color) { SetColor("_Color", color); }
    Texture* MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(Ref<Texture> texture) { SetTexture("_MainTex", texture); }
    Vec2 MainTextureOffset() const { return m_textureOffset; }
    void SetMainTextureOffset(Vec2 offset) { m_textureOffset = offset; }
    Vec2 MainTextureScale() const { return m_textureScale; }

    int RenderQueue() const { return m_renderQueue; }  // lower is drawn first
    void SetRenderQueue(int queue) { m_renderQueue = queue; }

    // The same material again, for one user alone.
    std::unique_ptr<Material> Copy() const;

private:
    void StartWhite();
    void Check();

    std::string m_shader;
    std::vector<std::string> m_keywords;
    Vec2 m_textureOffset;
    Vec2 m_textureScale{1, 1};
    int m_renderQueue = 2000;
};

}  // namespace engine
