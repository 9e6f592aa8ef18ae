/*
 * Walks the content and gathers its faults as text, each led by the file it belongs to. Files come
 * first, because the timeline names found in their scene trees are what the currency check later
 * searches for a convey. Emblem data comes last and reports its own faults. Fault blames whatever
 * file m_file names, so that is set before each group of checks.
 */
#include "game/widgets/widget_checks.h"

#include <set>
#include <string_view>

#include "engine/base/letter_case.h"
#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/content/objects_in_file.h"
#include "engine/objects/object.h"
#include "engine/objects/scene_object.h"
#include "engine/types/enum_table.h"
#include "game/core/text/text.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/tweens/paths/animatable_over_time.h"
#include "game/widgets/currency/currency_assets.h"
#include "game/widgets/currency/currency_display.h"
#include "game/widgets/display/emblem/guild_emblem_data.h"
#include "game/widgets/display/rarity/rarity_colors.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"
#include "game/widgets/display/timelines/timeline_manager.h"

namespace {

using Triggers = std::vector<MetaAnimTimelineManager::TimelineTrigger>;

class WidgetCheck {
public:
    std::vector<std::string> Run() {
        for (const std::string& path : engine::Content::Paths("")) CheckFile(path);
        // Without "content/" and ".json", as Fault adds both. The currencies are looked up by
        // type, not by file, so they share this one name.
        m_file = "resources/Data/CurrencyAssets";
        for (const engine::EnumMember& member : EnumTableOf(CurrencyType{}).members) {
            const auto type = static_cast<CurrencyType>(member.number);
            if (type != CurrencyType::UNKNOWN) CheckCurrency(type);
        }
        m_file = std::string("resources/") + GuildEmblemData::c_resourceName;
        for (const std::string& fault : GuildEmblemData::Instance().Faults()) Fault(fault);
        return m_faults;
    }

private:
    void Fault(const std::string& what) { m_faults.push_back("content/" + m_file + ".json: " + what); }

    void CheckFile(const std::string& path) {
        m_file = path;
        // One file may hold several objects. Those that are neither a scene tree nor rarity
        // colours fail both casts and are passed over.
        for (engine::Object* loaded : engine::ObjectsInFile(path)) {
            if (const auto* const root = dynamic_cast<engine::SceneObject*>(loaded)) CheckTree(*root);
            if (const auto* const rarities = dynamic_cast<RarityColors*>(loaded)) CheckRarities(*rarities);
        }
    }

    void CheckRarities(const RarityColors& rarities) {
        for (const std::string& set : rarities.MissingEntries()) Fault(set + " lacks an entry");
    }

    void CheckTree(const engine::SceneObject& root) {
        // Inactive objects are included, since a timeline may sit on a part that is hidden until
        // it plays.
        for (const auto* manager : root.GetComponentsBelow<MetaAnimTimelineManager>(engine::Inactive::Include))
            CheckTimelines(manager->OwnTriggers());
        for (const auto* manager : root.GetComponentsBelow<MetaAnimDynamicTimelineManager>(engine::Inactive::Include))
            CheckTimelines(manager->OwnTriggers());
    }

    void CheckTimelines(const Triggers& triggers) {
        // Names have to differ within one manager only: the set is new for each call, so two
        // managers may use the same name.
        std::set<std::string> ids;
        for (const auto& trigger : triggers) {
            const std::string& id = trigger.TimelineID();
            if (!ids.insert(id).second) Fault("two timelines are named \"" + id + "\"");
            if (const std::string message = trigger.MissingMessage(); !message.empty()) {
                Fault("the timeline \"" + id + "\" ends by " + message + ", which is no message for it");
            }
            if (!trigger.Timeline()) Fault("the timeline \"" + id + "\" has no player");
            const BaseAnimatableOverTime* const animatable = trigger.Animatable();
            // Only names with this prefix must move particles. A missing animatable counts as the
            // same fault as one without particles.
            if (id.starts_with("CurrencyConvey_") && !(animatable && animatable->MovesParticles())) {
                Fault("the convey \"" + id + "\" has no animatable with particles");
            }
        }
        // Moves over the names that aren't known yet; a name that another manager has brought
        // already is simply left behind.
        m_timelines.merge(ids);
    }

    void CheckCurrency(CurrencyType type) {
        const std::string currency = "the currency " + std::string(engine::EnumName(type));
        // Tested before GetAssets, and the last word on this currency: without a row, all further
        // checks would have nothing to look at.
        if (!CurrencyAssets::Instance() || !CurrencyAssets::Dict().contains(type))
            return Fault(currency + " has no row");
        const CurrencyAssetSet& assets = CurrencyAssets::GetAssets(type);
        // Real money needs its row, but no icon, picture, texts or convey.
        if (type == CurrencyType::REAL_MONEY) return;

        const auto* const atlas =
            engine::Resources::Load<engine::SpriteAtlas>(CurrencyAssetSet::c_currencySpriteAssetName);
        // The atlas is tested before Find is called on it, so an atlas that fails to load shows up
        // as a missing icon for each currency checked here.
        if (!assets.UISprite || !atlas || !atlas->Find(assets.GameServerID())) Fault(currency + " has no icon");
        const std::string picture = "ui/generic/" + assets.GameServerID() + "_storeContentInfo";
        if (!engine::ResourceAs<engine::Sprite>(engine::Content::Load(picture)))
            Fault(currency + " has no picture for rewards: content/" + picture + ".json");
        const std::string tooltip = "STR_TOOLTIP_" + engine::UpperCase(assets.GameServerID());
        // With the name "STR_GEM" and the server ID "gem", these are "STR_GEM", "STR_GEM_NODIGIT"
        // and "STR_TOOLTIP_GEM".
        for (const std::string& id : {assets.NameStringID(), assets.NameStringID() + "_NODIGIT", tooltip}) {
            if (QM::Text::Get(id).starts_with(QM::Text::c_missing)) Fault(currency + " has no text \"" + id + "\"");
        }
        if (!m_timelines.contains(ConveyTimelineOf(type))) Fault(currency + " has no convey");
    }

    // Relative to the content folder, without the extension.
    std::string m_file;
    std::set<std::string> m_timelines;
    std::vector<std::string> m_faults;
};

}  // namespace

std::vector<std::string> CheckWidgetContent() {
    // A new checker for each call, so no faults or timeline names carry over from an earlier one.
    return WidgetCheck().Run();
}
