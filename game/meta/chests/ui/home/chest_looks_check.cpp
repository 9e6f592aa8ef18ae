#include "game/meta/chests/ui/home/chest_looks_check.h"

#include <algorithm>

#include "engine/content/content.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/records/gacha_reward_data.h"
#include "game/meta/chests/ui/home/match_win_gacha_list.h"
#include "game/meta/chests/ui/opening/stage/comet_3d_scene_controller.h"
#include "game/online/requests/served_data.h"

namespace {

struct ServedChest {
    void Fields(RecordFields& field) { field("gachaBoxType", gachaBoxType)("visualDisplayId", visualDisplayId); }
    const std::string& Look() const { return VisualDisplayIdOf(visualDisplayId, gachaBoxType); }

    std::string gachaBoxType;
    std::string visualDisplayId;
};

struct ServedChests {
    void Fields(RecordFields& field) { field("kinds", kinds)("winCycle", winCycle); }

    std::vector<ServedChest> kinds;
    std::vector<std::string> winCycle;
};

ServedChests ReadServedChests() {
    return TryReadRecord<ServedChests>(ServedData("chests")).value_or(ServedChests());
}

template <class T>
const T* PartOf(const char* path) {
    const auto* const object = dynamic_cast<const engine::SceneObject*>(engine::Content::Load(path));
    return object ? object->GetComponent<T>() : nullptr;
}

bool HasNameAndPicture(const std::string& kind) {
    const CometDefinition& look = CometDefinition::Get(kind);
    return look.BoxType() == kind && look.PreviewImage();
}

bool HasOpening(GachaVisualType look) {
    const auto* const stage = PartOf<Comet3DSceneController>("frontend/chests/opening/stage/set");
    return stage && &stage->LookupGachaOpeningSetup(look) != &stage->LookupGachaOpeningSetup(GachaVisualType::None);
}

bool HasResultsLook(const std::string& look) {
    const auto* const results = dynamic_cast<const GachaRewardData*>(engine::Content::Load("hud/results/chests"));
    const GachaRewardDataMapping* const found = results ? results->FindDataForGacha(look) : nullptr;
    return found && found->CometIcon() && !found->AudioID().empty();
}

}  // namespace

std::vector<std::string> CheckChestLooks() {
    std::vector<std::string> faults;
    const ServedChests served = ReadServedChests();
    const auto* const slots = PartOf<MatchWinGachaList>("frontend/home/comets");
    for (const ServedChest& kind : served.kinds) {
        const std::string& name = kind.gachaBoxType;
        const auto require = [&](bool has, const std::string& what) {
            if (!has) faults.push_back("content/server/chests.json: " + name + " has no " + what);
        };
        const auto look = engine::EnumFromName<GachaVisualType>(kind.Look());
        require(look.has_value(), "\"visualDisplayId\" that is a GachaVisualType");
        require(HasNameAndPicture(name), "name and picture in resources/CometDefinitions");
        require(look && HasOpening(*look), "opening in frontend/chests/opening/stage/set");
        if (std::ranges::find(served.winCycle, name) == served.winCycle.end()) continue;
        require(slots && slots->HasTemplateFor(name), "slot in frontend/home/comets");
        require(HasResultsLook(kind.Look()), "picture and sound in hud/results/chests");
    }
    return faults;
}
