/*
 * Goes through the content files and collects, as lines of text, references that lead nowhere and
 * camera managers without a gameplay camera. For each file it looks below the scene objects for
 * managers, timeline players and scenery parts, and gives each to its own check. The checks share
 * one set per file, so a fault found twice is told once and the lines of a file come out sorted.
 */
#include "game/camera/camera_checks.h"

#include <algorithm>
#include <set>

#include "engine/content/objects_in_file.h"
#include "game/camera/battle/camera_manager.h"
#include "game/camera/scenery/scenery.h"

namespace {

void CheckGameplayCamera(const CameraManager& manager, std::set<std::string>& faults) {
    // Inactive cameras count too, since a camera may be switched off until it is needed.
    const auto cameras = manager.sceneObject().GetComponentsBelow<CameraBase>(engine::Inactive::Include);
    if (std::ranges::count(cameras, CameraBase::Usage::Gameplay, &CameraBase::CameraUsage) > 0) return;
    faults.insert("no camera has the usage Gameplay: the match would never leave its intro");
}

void CheckShots(const engine::TimelinePlayer& player, std::set<std::string>& faults) {
    // The player's own timeline and those of its rig's camera set are checked alike. Either may be
    // empty, and the nulls are removed before the loop reads them.
    std::vector<const engine::Timeline*> timelines{player.Asset()};
    if (const auto* const rig = player.GetComponent<RigCameraPlayer>(); rig && rig->CameraSet()) {
        for (const RigCameraSet::CameraData& entry : rig->CameraSet()->Cameras())
            timelines.push_back(entry.m_timeline.Get());
    }
    std::erase(timelines, nullptr);
    for (const engine::Timeline* timeline : timelines) {
        for (const engine::TimelineTrack* track : timeline->OutputTracks()) {
            const auto* const shots = dynamic_cast<const engine::ShotTrack*>(track);
            if (!shots) continue;
            for (const engine::ShotClip& shot : shots->Clips()) {
                // A shot holds only a name, which the player resolves. The same timeline can
                // therefore pass with one player and fail with another.
                if (player.Reference<engine::VirtualCamera>(shot.camera)) continue;
                faults.insert("no virtual camera \"" + shot.camera + "\" for a shot of " + timeline->Name());
            }
        }
    }
}

void CheckPaints(const SceneryPart& part, std::set<std::string>& faults) {
    if (!part.Root()) return;  // a template for others to use
    for (const std::string& paint : part.PaintsUsed()) {
        if (!part.Root()->HasPaint(paint)) faults.insert("no paint \"" + paint + "\" for " + part.Name());
    }
}

}  // namespace

std::vector<std::string> CheckCameraContent() {
    constexpr engine::Inactive c_all = engine::Inactive::Include;
    std::vector<std::string> lines;
    for (const std::string& path : engine::Content::Paths("")) {
        std::set<std::string> faults;
        for (engine::Object* loaded : engine::ObjectsInFile(path)) {
            // Other kinds of objects in a file have no components to search and are passed over.
            const auto* const root = dynamic_cast<engine::SceneObject*>(loaded);
            if (!root) continue;
            for (const auto* manager : root->GetComponentsBelow<CameraManager>(c_all))
                CheckGameplayCamera(*manager, faults);
            for (const auto* player : root->GetComponentsBelow<engine::TimelinePlayer>(c_all))
                CheckShots(*player, faults);
            for (const auto* part : root->GetComponentsBelow<SceneryPart>(c_all)) CheckPaints(*part, faults);
        }
        // The path is put in front only here, so the checks needn't know which file they work on.
        for (const std::string& fault : faults) lines.push_back("content/" + path + ".json: " + fault);
    }
    return lines;
}
