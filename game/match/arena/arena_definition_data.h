#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/sprite.h"
#include "engine/content/content.h"
#include "engine/time/routine.h"

struct ProgressionSettings;

// The look of one arena: which scenes and music a match in it loads, and how the front end shows it.
struct ArenaDefinition {
    static void Describe(engine::TypeBuilder<ArenaDefinition>& type);
    // Without bundles, these are folders of the content.
    static constexpr const char* c_picturesBundle = "ui/generic_ui";
    static constexpr const char* c_badgesBundle = "ui/rovorod";

    const std::string& ArenaEnvironment() const { return m_arenaEnvironment; }
    const std::string& ArenaEnvironmentGroup() const { return m_arenaEnvironmentGroup; }
    bool IsPlayable() const { return m_playable; }
    engine::Color Color() const { return m_color; }
    engine::Color SecondaryColor() const { return m_secondaryColor; }

    std::string Name() const;
    std::string ShortName() const;
    std::string Subtitle() const;
    std::string RealmNumberTitle() const;
    const std::string& NameId() const { return m_nameId; }
    const std::string& ShortNameId() const { return m_shortNameId; }
    const std::string& SubtitleId() const { return m_subtitleId; }

    // --- Pictures are loaded when they are asked for. None where that fails.
    engine::Sprite* HeaderBackground() const;
    engine::Sprite* SpireImage() const;
    engine::Sprite* BadgeImage() const;
    engine::Routine LoadOrGetDialogBackgroundAsync(std::function<void(engine::Sprite*)> callback) const;

    // For the arenas of leagues, which no file describes.
    void SetData(std::string arenaEnvironment, std::string arenaEnvironmentGroup,
                 std::string headerBackgroundSpriteName, std::string dialogBackgroundAssetPath,
                 std::string spireImageName, std::string badgeImageName, engine::Color color,
                 engine::Color secondaryColor, std::string nameId, std::string shortNameId, std::string subtitleId,
                 std::string realmNumberTitle, bool playable);

    std::string m_arenaEnvironment;
    std::string m_arenaEnvironmentGroup;
    std::string m_headerBackgroundSpriteName;
    std::string m_dialogBackgroundAssetPath;  // below content/
    std::string m_spireImageName;
    std::string m_badgeImageName;
    engine::Color m_color;
    engine::Color m_secondaryColor;
    std::string m_nameId;
    std::string m_shortNameId;
    std::string m_subtitleId;
    std::string m_RealmNumberTitle;
    bool m_playable = true;

private:
    // Shared with the routine that loads it, which may outlast a league's definition.
    mutable std::shared_ptr<engine::Ref<engine::Sprite>> m_dialogBackground;
};

struct TieredArenaDefinition : ArenaDefinition {
    static void Describe(engine::TypeBuilder<TieredArenaDefinition>& type);

    int TierNumber() const { return m_tierNumber; }
    void SetTierNumber(int tierNumber) { m_tierNumber = tierNumber; }
    int MatchPlayedSoftCurrencyReward(const ProgressionSettings& ladder) const;

    int m_tierNumber = 0;  // 0 is the tutorial's, which is only shown
};

// All arenas: one for each tier, and special ones that are asked for by the name of their environment.
class ArenaDefinitionData : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<ArenaDefinitionData>& type);
    static ArenaDefinitionData& Instance();

    const std::vector<TieredArenaDefinition>& TieredArenas() const { return m_tieredArenas; }
    const std::vector<ArenaDefinition>& SpecialArenas() const { return m_specialArenas; }

    const TieredArenaDefinition& GetTieredArena(int tierNumber) const;  // raises an error for a tier without one
    // None when no arena has the environment. The first looks among the special ones first, the second last.
    const ArenaDefinition* GetSpecialArena(const std::string& arenaEnvironment) const;
    const ArenaDefinition* GetArenaDefByName(const std::string& arenaEnvironment) const;

    // For the developer menu and soak tests.
    const ArenaDefinition* Dev_CycleArenas();  // none after the last, then the first again
    const ArenaDefinition* Dev_GetRandomArena() const;

private:
    std::vector<TieredArenaDefinition> m_tieredArenas;
    std::vector<ArenaDefinition> m_specialArenas;
    int m_devCycleIndex = -1;
};
