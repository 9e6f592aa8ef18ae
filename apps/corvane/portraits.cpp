/*
 * Renders cards and store goods from their models into PNG files in the content folder. A Studio
 * puts copies of templates on a temporary stage, moves its camera until they fill the picture, and
 * takes them before black and before white to cut the figure out. Cards then get a painted ground
 * and are saved in two sizes, with an index that names the pictures; goods stay transparent and
 * are trimmed. The window is opened before the Studio is made, as its pictures come from there.
 */
#include "apps/corvane/portraits.h"

#include <algorithm>
#include <fstream>

#include "apps/corvane/portrait_painting.h"
#include "engine/base/letter_case.h"
#include "engine/content/palette.h"
#include "engine/device/render_settings.h"
#include "engine/objects/scene.h"
#include "engine/shown/models/mesh.h"
#include "engine/shown/models/renderer.h"
#include "engine/shown/views/camera.h"
#include "engine/time/loop.h"
#include "engine/window/window.h"
#include "game/player/catalogue/cards_check.h"
#include "game/player/catalogue/unit_meta_data_index.h"
#include "game/units/animation/unit_animation_meta_data.h"
#include "game/units/kinds/unit_base.h"
#include "game/units/stats/unit_container.h"

namespace {

constexpr int c_drawnWidth = 512, c_drawnHeight = 640;  // twice a card's

// The cast also turns content of another kind into null, so a wrong path and a wrong type end in
// the same error.
engine::SceneObject& TemplateAt(const std::string& path) {
    auto* const found = dynamic_cast<engine::SceneObject*>(engine::Content::Load(path));
    if (!found) throw engine::Error("the content has no template \"" + path + "\"");
    return *found;
}

// This name finds the ability's props, names its file and stands in the index, so the three agree
// only while they all come from here.
std::string AbilityPicture(const UnitDefinition& card) {
    return card.UnitId() + "_ability";
}

// Palette names begin with a capital where alliance ids may not: "forest" is looked up as
// "Forest". An alliance without a colour stops the drawing.
engine::Color GroundOf(const UnitDefinition& card) {
    std::string name = card.AllianceId();
    if (!name.empty()) name[0] = engine::UpperCase(name[0]);
    const std::optional<engine::Color32> colour = engine::Palette::Find(name);
    if (!colour) throw engine::Error("the palette has no colour for the alliance of \"" + card.UnitId() + "\"");
    return ToColor(*colour);
}

// A camera and a light, before which the cards sit one after another.
class Studio {
public:
    Studio() : m_camera(engine::Instantiate(TemplateAt("portraits/studio")).GetComponentBelow<engine::Camera>()) {}

    // Props and figure are both optional here, but Frame throws if the stage ends up with no mesh.
    // Framing comes after placing and posing, because it measures what stands there.
    engine::Picture Portray(const UnitDefinition& card, bool ability) {
        engine::SceneObject& stage = engine::SceneObject::New("Stage");
        const std::string picture = ability ? AbilityPicture(card) : card.UnitId();
        const engine::SceneObject* const props = TemplateAt("portraits/props").FindChild(picture);
        if (props) Place(*props, stage);
        PlaceFigure(card, ability, props != nullptr, stage);
        Frame(stage, picture, props != nullptr);
        const engine::Picture figure = TakeFrom(stage);
        return PaintPortrait(figure, GroundOf(card), ability);
    }

    // Without a ground.
    engine::Picture Show(const engine::SceneObject& good) {
        engine::SceneObject& stage = engine::SceneObject::New("Stage");
        Place(good, stage);
        Frame(stage, good.Name(), true, true);
        return TakeFrom(stage);
    }

private:
    // Places a copy, so posing never touches the loaded template, and hangs it below the stage,
    // with which it is later destroyed.
    static engine::SceneObject& Place(const engine::SceneObject& original, engine::SceneObject& stage) {
        engine::SceneObject& copy = engine::Instantiate(original);
        copy.SetParent(&stage);
        return copy;
    }

    static void PlaceFigure(const UnitDefinition& card, bool ability, bool hasProps, engine::SceneObject& stage) {
        const auto* const container =
            dynamic_cast<UnitContainer*>(engine::Content::Load("units/containers/" + card.UnitId()));
        // No error here: props alone may make the picture, and an empty stage is reported by
        // Frame.
        if (!container || !container->m_inGameTemplate) return;
        const UnitBase* const unit = container->m_inGameTemplate->GetComponent<UnitBase>();
        const engine::SceneObject* const model = container->m_inGameTemplate->FindChild("Model");
        if (!model || (hasProps && !unit)) return;  // a spell's props are all of its picture
        engine::SceneObject& figure = Place(*model, stage);
        const AnimationSet* const pose = unit ? unit->FindAnimationSet(ability ? "HeroAbility" : "Idle") : nullptr;
        // Without a clip the model keeps the pose it was built in.
        if (!pose || !pose->HasClips()) return;
        constexpr float c_windUp = 0.4f;  // seconds
        // An ability is shown 0.4 seconds into its first clip, when the movement has begun; the
        // idle pose is taken from the start.
        engine::ClipPose().Apply(figure, *pose->AnimationClips.front(), ability ? c_windUp : 0);
    }

    // Near enough that it fills the picture. Of a card's figure, tips of weapons and wings may lie outside, and so may
    // the feet.
    void Frame(const engine::SceneObject& stage, const std::string& picture, bool showsAll, bool isWhole = false) {
        engine::Transform& eye = m_camera->transform();
        // Positions are measured along the camera's own right and up axes, so the extents are
        // those the picture will have, however the camera is turned.
        const engine::Vec3 right = eye.Right(), up = eye.Up();
        std::vector<float> across, along;
        for (const engine::MeshFilter* part : stage.GetComponentsBelow<engine::MeshFilter>()) {
            if (!part->SharedMesh()) continue;
            const engine::Matrix4 toWorld = part->transform().LocalToWorld();
            for (const engine::Vec3 vertex : part->SharedMesh()->vertices) {
                across.push_back(Dot(toWorld.Point(vertex), right));
                along.push_back(Dot(toWorld.Point(vertex), up));
            }
        }
        if (across.empty()) throw engine::Error("nothing shows \"" + picture + "\": give it a model or props");
        std::ranges::sort(across);
        std::ranges::sort(along);
        // Leaves out the outermost vertices at either side, so that a thin weapon doesn't shrink
        // the whole figure. Of 1000 vertices, 20 are left out at each side, 5 when there are
        // props, and none for a whole good.
        const std::size_t outside = isWhole ? 0 : across.size() / (showsAll ? 200 : 50);
        const float left = across[outside], farRight = across[across.size() - 1 - outside];
        // A card's figure without props loses the lowest 8 percent of its height, where the feet
        // are; the top is always the highest vertex.
        const float top = along.back(), bottom = engine::Lerp(along.front(), top, showsAll ? 0 : 0.08f);
        // The picture height at which the width fits, with 5 percent to spare or 20 for a whole
        // good; dividing by the aspect turns a width into a height.
        const float forWidth = (farRight - left) * (isWhole ? 1.2f : 1.05f) / m_camera->Aspect();
        // A whole good takes the larger need, so neither direction is cut. Otherwise the figure's
        // height sets the limits: one 2 units tall gets a view 2.2 to 3.4 units high, and a very
        // broad one is cut at the sides rather than drawn tiny.
        const float height = isWhole ? std::max(forWidth, (top - bottom) * 1.3f)
                                     : std::clamp(forWidth, (top - bottom) * 1.1f, (top - bottom) * 1.7f);
        // Half the view's height over the tangent of half the angle; dividing by 360 halves the
        // degrees on their way to radians. A height of 2 at 60 degrees gives about 1.73.
        const float distance = height / 2 / std::tan(m_camera->fieldOfView * std::numbers::pi_v<float> / 360);
        // Depth isn't measured: the distance counts from the plane through the world's origin, so
        // models should stand near it.
        eye.SetPosition(right * ((left + farRight) / 2) + up * ((top + bottom) / 2) - eye.Forward() * distance);
    }

    engine::Picture TakeFrom(engine::SceneObject& stage) {
        // The two pictures may be taken in either order, since Before sets its own background. The
        // stage goes right afterwards, or it would appear in the next picture.
        engine::Picture figure = CutOut(Before({0, 0, 0, 1}), Before({1, 1, 1, 1}));
        engine::DestroyNow(&stage);
        return figure;
    }

    engine::Picture Before(engine::Color background) {
        m_camera->background = background;
        // A frame of zero seconds draws the new background without moving time on, as CutOut needs
        // two pictures that differ in nothing else.
        engine::Loop::RunFrame(0);
        return engine::Window::TakePicture();
    }

    engine::Ref<engine::Camera> m_camera;
};

// Creates the missing folders too, so callers can write to the path at once.
std::filesystem::path FileAt(const std::string& path) {
    const std::filesystem::path file = engine::Content::Folder() / path;
    std::filesystem::create_directories(file.parent_path());
    return file;
}

void Save(const engine::Picture& picture, const std::string& folder, const std::string& name) {
    picture.SavePng(FileAt(folder + "/" + name + ".png"));
}

void DrawCard(Studio& studio, const UnitDefinition& card) {
    const engine::Picture portrait = studio.Portray(card, false);
    // Half of 512 by 640 makes a card of 256 by 320.
    Save(Shrunk(portrait, 2, 0, c_drawnHeight), UnitMetaDataIndex::c_cardsBundle, card.UnitId());
    // The small card is a square of 512 rows from row 96, (640 - 512) * 3 / 4, which leaves out 96
    // rows below and 32 above; a quarter of it is 128 by 128.
    constexpr int c_miniBottom = (c_drawnHeight - c_drawnWidth) * 3 / 4;
    Save(Shrunk(portrait, 4, c_miniBottom, c_drawnWidth), UnitMetaDataIndex::c_miniCardsBundle, card.UnitId());
    if (!HasAbilityCard(card)) return;
    Save(Shrunk(studio.Portray(card, true), 2, 0, c_drawnHeight), UnitMetaDataIndex::c_cardsBundle,
         AbilityPicture(card));
}

// Takes all cards, even when few were drawn, because the file is replaced as a whole. It begins
// with a comment and has a comma after the last entry, so its reader must accept both.
void WriteIndex(const std::vector<UnitDefinition>& cards) {
    const std::filesystem::path path = FileAt(std::string(UnitMetaDataIndex::c_path) + ".json");
    std::ofstream file(path);
    file << "// Written by \"corvane draw-portraits\".\n{ \"asset\": \"UnitMetaDataIndex\", \"m_unitMetaData\": [\n";
    for (const UnitDefinition& card : cards) {
        const auto id = std::quoted(card.UnitId());
        file << "    { \"m_unitId\": " << id << ", \"m_cardSpriteName\": " << id
             << ", \"m_miniCardSpriteName\": " << id;
        if (HasAbilityCard(card)) file << ", \"m_abilityCardSpriteName\": " << std::quoted(AbilityPicture(card));
        file << " },\n";
    }
    // A stream stays failed once something went wrong, so this one test after the flush also
    // covers the opening and all writes before it.
    if (!(file << "] }\n").flush()) throw engine::Error("can't write " + path.string());
}

}  // namespace

int DrawPortraits(const std::vector<std::string>& unitIds) {
    const std::vector<UnitDefinition> cards = CardsOfTheContent();
    // Checks all names before the window opens, so a misspelt one stops the command before a
    // picture is replaced.
    for (const std::string& unitId : unitIds) {
        if (!std::ranges::count(cards, unitId, &UnitDefinition::UnitId))
            throw engine::Error("no card \"" + unitId + "\"");
    }
    engine::Window::Open({.width = c_drawnWidth, .height = c_drawnHeight, .offscreen = true});
    engine::RenderSettings::Current().shaderDetail = engine::RenderSettings::c_lightByPixel;
    Studio studio;
    for (const UnitDefinition& card : cards) {
        if (unitIds.empty() || std::ranges::count(unitIds, card.UnitId())) DrawCard(studio, card);
    }
    WriteIndex(cards);
    return 0;
}

int DrawGoods(const std::vector<std::string>& files) {
    // Divided by 4 this gives at most 748 by 400, and by 2 for the full screen folder 1496 by 800,
    // before trimming.
    constexpr int c_width = 2992, c_height = 1600;
    engine::Window::Open({.width = c_width, .height = c_height, .offscreen = true});
    engine::RenderSettings::Current().shaderDetail = engine::RenderSettings::c_lightByPixel;
    Studio studio;
    // Starts with all the names asked for and loses those that are found. What remains is reported
    // at the end, when the found ones are already saved.
    std::vector<std::string> unknown = files;
    const engine::SceneObject& folders = TemplateAt("portraits/goods");
    for (int i = 0; i < folders.ChildCount(); ++i) {
        const engine::SceneObject& folder = folders.Child(i);
        const int times = folder.Name() == "shop/full_screen" ? 2 : 4;
        for (int j = 0; j < folder.ChildCount(); ++j) {
            const engine::SceneObject& good = folder.Child(j);
            if (!files.empty() && !std::ranges::count(files, good.Name())) continue;
            // Trims after shrinking, so the file is as large as what it shows and sizes differ
            // between goods.
            Save(Trimmed(Shrunk(studio.Show(good), times, 0, c_height)), folder.Name(), good.Name());
            std::erase(unknown, good.Name());
        }
    }
    if (!unknown.empty()) throw engine::Error("portraits/goods has no \"" + unknown.front() + "\"");
    return 0;
}
