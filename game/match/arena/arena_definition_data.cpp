/*
 * Holds the look of each arena and finds arenas by tier or environment.
 * ArenaDefinitionData::Instance gives out one shared asset with the tiered and special arenas, and
 * the lookups return pointers or references into its lists, which hold only as long as those lists
 * are not changed. A definition stores text ids and picture names and resolves them on request.
 * The dialog background differs from the other pictures: a routine loads it into a holder shared
 * with the definition, where later requests find it.
 */
#include "game/match/arena/arena_definition_data.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/error.h"
#include "game/core/services/asset_resource.h"
#include "game/core/services/named_asset.h"
#include "game/core/settings/settings_asset.h"
#include "game/core/text/text.h"
#include "game/core/utilities/presentation_random.h"
#include "game/online/requests/properties/progression_settings.h"

namespace {

// Both lists can use this because the environment is a member of the common base. If several
// entries share an environment, the first one is returned.
template <class Definition>
const ArenaDefinition* FindEnvironment(const std::vector<Definition>& arenas, const std::string& environment) {
    const auto found = std::ranges::find(arenas, environment, &ArenaDefinition::m_arenaEnvironment);
    return found == arenas.end() ? nullptr : &*found;
}

// The folder comes from the name itself, by the part before the first underscore plus an "s":
// "badge_gold" is looked for in "arenas/pictures/badges/". A name without an underscore is used
// whole, so "badge" leads to the same folder.
engine::Sprite* BundledSprite(const std::string& bundle, const std::string& name) {
    return QM::LoadByName<engine::Sprite>(bundle, "arenas/pictures/" + name.substr(0, name.find('_')) + "s/", name);
}

// Tries the content folder first, when bundles are not handed in, and then the loading screen
// bundle; a filled holder skips both. The callback is called on each path that runs to the end,
// with null if nothing could be loaded. Path and holder are taken by value, because the routine
// may be suspended while the definition changes or goes away.
engine::Routine LoadDialogBackground(std::string path, std::shared_ptr<engine::Ref<engine::Sprite>> held,
                                     std::function<void(engine::Sprite*)> callback) {
    QM::BundleDelivery& bundles = QM::BundleDelivery::Get();
    if (!*held && !path.empty() && !QM::BundleDelivery::IsHandedIn()) {
        *held = dynamic_cast<engine::Sprite*>(engine::Content::Load(path));
    }
    // An empty name means that there is nothing to fetch from a bundle, which is forced here when
    // the sprite is already held.
    const std::string bundle = *held ? std::string() : bundles.GetLoadingScreenBundleFromAsset(path);
    if (!bundle.empty()) {
        // Within the bundle the asset goes by its file name without folder and extension:
        // "pictures/desert.png" is asked for as "desert".
        const auto loading = bundles.LoadAssetAsync(bundle, std::filesystem::path(path).stem().string(), true);
        if (loading) {
            co_await loading;
            *held = dynamic_cast<engine::Sprite*>(loading->GetAsset());
        }
    }
    callback(held->Get());
}

}  // namespace

void ArenaDefinition::Describe(engine::TypeBuilder<ArenaDefinition>& type) {
    type.Record("ArenaDefinition");
    ENGINE_FIELDS(m_arenaEnvironment, m_arenaEnvironmentGroup, m_headerBackgroundSpriteName,
                  m_dialogBackgroundAssetPath, m_spireImageName, m_badgeImageName, m_color, m_secondaryColor, m_nameId,
                  m_shortNameId, m_subtitleId, m_RealmNumberTitle, m_playable);
}

void ArenaDefinition::SetData(std::string arenaEnvironment, std::string arenaEnvironmentGroup,
                              std::string headerBackgroundSpriteName, std::string dialogBackgroundAssetPath,
                              std::string spireImageName, std::string badgeImageName, engine::Color color,
                              engine::Color secondaryColor, std::string nameId, std::string shortNameId,
                              std::string subtitleId, std::string realmNumberTitle, bool playable) {
    m_arenaEnvironment = std::move(arenaEnvironment);
    m_arenaEnvironmentGroup = std::move(arenaEnvironmentGroup);
    m_headerBackgroundSpriteName = std::move(headerBackgroundSpriteName);
    m_dialogBackgroundAssetPath = std::move(dialogBackgroundAssetPath);
    m_spireImageName = std::move(spireImageName);
    m_badgeImageName = std::move(badgeImageName);
    m_color = color;
    m_secondaryColor = secondaryColor;
    m_nameId = std::move(nameId);
    m_shortNameId = std::move(shortNameId);
    m_subtitleId = std::move(subtitleId);
    m_RealmNumberTitle = std::move(realmNumberTitle);
    m_playable = playable;
    // The held sprite belongs to the old path. Dropping the holder, rather than emptying it, also
    // keeps a routine still loading the old picture from writing it into the new one's place,
    // since that routine has its own share of the old holder.
    m_dialogBackground = nullptr;
}

std::string ArenaDefinition::Name() const {
    return QM::Text::Get(m_nameId);
}

std::string ArenaDefinition::ShortName() const {
    return QM::Text::Get(m_shortNameId);
}

std::string ArenaDefinition::Subtitle() const {
    return QM::Text::Get(m_subtitleId);
}

std::string ArenaDefinition::RealmNumberTitle() const {
    return QM::Text::Get(m_RealmNumberTitle);
}

engine::Sprite* ArenaDefinition::HeaderBackground() const {
    return BundledSprite(c_picturesBundle, m_headerBackgroundSpriteName);
}

engine::Sprite* ArenaDefinition::SpireImage() const {
    return BundledSprite(c_picturesBundle, m_spireImageName);
}

engine::Sprite* ArenaDefinition::BadgeImage() const {
    return BundledSprite(c_badgesBundle, m_badgeImageName);
}

engine::Routine ArenaDefinition::LoadOrGetDialogBackgroundAsync(std::function<void(engine::Sprite*)> callback) const {
    // Made at the first request and then reused. Requests that come before it is filled may each
    // load the sprite, but they write to the same holder. A copy of the definition made after this
    // point shares it as well.
    if (!m_dialogBackground) m_dialogBackground = std::make_shared<engine::Ref<engine::Sprite>>();
    return LoadDialogBackground(m_dialogBackgroundAssetPath, m_dialogBackground, std::move(callback));
}

int TieredArenaDefinition::MatchPlayedSoftCurrencyReward(const ProgressionSettings& ladder) const {
    return ladder.GetMatchPlayedSoftCurrencyReward(m_tierNumber);
}

void TieredArenaDefinition::Describe(engine::TypeBuilder<TieredArenaDefinition>& type) {
    type.Record<ArenaDefinition>("TieredArenaDefinition");
    ENGINE_FIELDS(m_tierNumber);
}

void ArenaDefinitionData::Describe(engine::TypeBuilder<ArenaDefinitionData>& type) {
    type.Class<engine::Asset>("ArenaDefinitionData");
    ENGINE_FIELDS(m_tieredArenas, m_specialArenas);
}

ArenaDefinitionData& ArenaDefinitionData::Instance() {
    static QM::SharedAsset<ArenaDefinitionData> shared("ArenaDefinitions");
    ArenaDefinitionData* asset = shared.Get();
    // Throwing here lets callers take a reference without a check for null.
    if (!asset) throw engine::Error("the arena definitions are missing");
    return *asset;
}

// Goes by the stored tier number and not by the position in the list, so gaps are allowed: with
// tiers 0, 1 and 3, asking for 3 gives the third entry and asking for 2 throws.
const TieredArenaDefinition& ArenaDefinitionData::GetTieredArena(int tierNumber) const {
    const auto found = std::ranges::find(m_tieredArenas, tierNumber, &TieredArenaDefinition::m_tierNumber);
    if (found == m_tieredArenas.end()) {
        throw engine::Error("No tiered arena exists for tier " + std::to_string(tierNumber) + ".");
    }
    return *found;
}

// Differs from GetArenaDefByName only if both lists have the environment: here the special arena
// wins, there the tiered one.
const ArenaDefinition* ArenaDefinitionData::GetSpecialArena(const std::string& arenaEnvironment) const {
    const ArenaDefinition* special = FindEnvironment(m_specialArenas, arenaEnvironment);
    return special ? special : FindEnvironment(m_tieredArenas, arenaEnvironment);
}

const ArenaDefinition* ArenaDefinitionData::GetArenaDefByName(const std::string& arenaEnvironment) const {
    const ArenaDefinition* tiered = FindEnvironment(m_tieredArenas, arenaEnvironment);
    return tiered ? tiered : FindEnvironment(m_specialArenas, arenaEnvironment);
}

// The index counts playable arenas only, tiered before special, in a list built anew at each call.
// With two of them, successive calls give the first, the second, null and the first again; with
// none, each call gives null.
const ArenaDefinition* ArenaDefinitionData::Dev_CycleArenas() {
    std::vector<const ArenaDefinition*> playable;
    for (const ArenaDefinition& arena : m_tieredArenas) playable.push_back(&arena);
    for (const ArenaDefinition& arena : m_specialArenas) playable.push_back(&arena);
    std::erase_if(playable, [](const ArenaDefinition* arena) { return !arena->IsPlayable(); });
    if (++m_devCycleIndex < static_cast<int>(playable.size())) {
        return playable[static_cast<std::size_t>(m_devCycleIndex)];
    }
    m_devCycleIndex = -1;
    return nullptr;
}

const ArenaDefinition* ArenaDefinitionData::Dev_GetRandomArena() const {
    // An empty list has no index to draw.
    if (m_tieredArenas.empty()) return nullptr;
    const int count = static_cast<int>(m_tieredArenas.size());
    // Picks among the tiered arenas alone and, unlike Dev_CycleArenas, does not look at whether
    // they are playable.
    return &m_tieredArenas[static_cast<std::size_t>(QM::PresentationRandom().Range(0, count))];
}
