#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/canvas/vertex_stream.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/models/mesh.h"
#include "engine/shown/views/camera.h"
#include "engine/shown/views/camera_hooks.h"
#include "engine/shown/views/light.h"

namespace engine {

// One mesh in the order of drawing: a model, or a graphic of the canvas. Everything pointed to lives until Draw
// returns.
struct DrawnMesh {
    const Mesh* model = nullptr;
    const VertexStream* graphic = nullptr;
    int part = 0;               // of the model; of a graphic: 0, and 1 upwards for what it shows from other textures
    std::uint64_t owner = 0;    // the instance id of the component that it belongs to,
    std::uint64_t version = 0;  // and a number that changes with the mesh: what is the same need not be sent again

    const Material* material = nullptr;
    const ShaderValues* values = nullptr;  // win over the material's
    const Texture* texture = nullptr;      // of a graphic, in place of the material's main texture
    const Texture* alphaTexture = nullptr;
    float alpha = 1;  // of the canvas groups above
    bool castsShadow = false;
    bool receivesShadow = true;
    Bounds bounds;                    // of a model, around its own origin
    bool mirrored = false;            // by all its placements: its front faces turn the other way
    bool inView = true;               // else it is here for its shadow
    std::vector<Matrix4> placements;  // to the world: equal models are drawn at once

    std::optional<Rect> clip;  // in units of the root canvas, whose matrix is
    Matrix4 clipPlacement;     // this one
    // Drawn only where that many shape masks around it have drawn. Those come as meshes of their own, which are not
    // seen: Begin marks one mask more wherever its texture is not transparent, End takes the marks back.
    int maskDepth = 0;
    enum class MaskStep { None, Begin, End } maskStep = MaskStep::None;
};

// What one camera sees, from back to front. No camera: laid over the screen itself, in its pixels.
struct DrawnView {
    const Camera* camera = nullptr;
    const Light* sun = nullptr;  // none: the light of a clear noon
    std::vector<DrawnMesh> meshes;
    std::size_t solids = 0;  // how many of them, at the front, hide what is behind
    std::vector<CameraHooks*> hooks;
};

// A way in which something is going to be drawn.
struct Rehearsed {
    enum Kind { Model, InTheWorld, Graphic };  // in the world: particles and bands
    Kind kind = Model;
    const Material* material = nullptr;
    const Texture* texture = nullptr;  // as in DrawnMesh
    const ShaderValues* values = nullptr;
};

// Where pictures are made: a window, or nowhere. Views come in the order of drawing, once a frame.
class FrameRenderer {
public:
    virtual ~FrameRenderer() = default;
    virtual void Draw(std::span<const DrawnView> views) = 0;

    // For camera hooks: draws one picture over the whole of another, through a pass of the material, which gets it as
    // "_MainTex". No picture: the one that the camera draws on now. No material: a plain copy.
    virtual void Blit(const Texture* /*from*/, const Texture* /*to*/, const Material* /*material*/ = nullptr,
                      int /*pass*/ = 0) {}
    // Sends its textures and builds its shader for every set of keywords, under the present settings, so that no frame
    // has to wait for that.
    virtual void Prepare(const Rehearsed& /*what*/) {}
    // Textures that the present frame doesn't draw are forgotten at its end, not some seconds later: others take their
    // place.
    virtual void ForgetUndrawn() {}

    static FrameRenderer& Current();  // does nothing until one is set
    static void SetCurrent(std::unique_ptr<FrameRenderer> renderer);
};

// Adds the meshes of all canvases that this camera draws; no camera: of those over the screen itself. The shaders of
// their standard materials are "Canvas", and "CanvasText" for glyphs: see FontAsset::PictureOf.
void AddCanvases(const Camera* camera, std::vector<DrawnMesh>& meshes);

}  // namespace engine
