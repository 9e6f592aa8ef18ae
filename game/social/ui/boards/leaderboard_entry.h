#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/text_label.h"
#include "game/core/components/cached_component.h"
#include "game/social/model/boards/leaderboard_data.h"
#include "game/social/presence/platforms/platform_player.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"

// One row of a board. The local player's and the first three look richer.
class SocialLeaderboardEntry : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<SocialLeaderboardEntry>& type);
    // What a row's button is called, before the id of who is shown.
    static constexpr const char* c_buttonHandlerIdPrefix = "leaderboardEntry_";
    static const char* ButtonHandlerIdPrefix() { return c_buttonHandlerIdPrefix; }

    virtual void SetupEntry(SocialPlatform platform, const std::string& leaderboardId, QM::SocialPlayer* player,
                            int rank);
    virtual void SetupEntry(const IGSLeaderboardEntryData& entry);  // its name shows in the next late update

    bool IsPopulated() const { return m_populated; }
    int DisplayedRank() const { return m_displayedRank; }
    void AvatarUpdated(const QM::SocialPlayer* player, engine::Texture* avatar);

    // In the plain label when the styled one's font lacks a character. Both may be none.
    static void PopulateTextWithAlternate(UIText* styledLabel, engine::TextLabel* plainLabel, const std::string& text);

    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    using Parts = std::vector<engine::Ref<engine::SceneObject>>;

    void Show(const std::string& entrantId, const std::string& name, int rank, bool isLocal);
    void SetAvatar(engine::Texture* avatar);
    void ResetAvatar();
    void Tint(engine::Color color) const;

    engine::Ref<UIText> m_displayName;
    engine::Ref<engine::TextLabel> m_displayAltName;
    engine::Ref<engine::Image> m_avatar;
    engine::Ref<UIText> m_score, m_rank;
    engine::Ref<engine::Image> m_backgroundImage;
    engine::Ref<engine::Sprite> m_backgroundSpriteStandard, m_backgroundSpriteLocalEntrant, m_backgroundSpriteTopThree;
    engine::Color m_firstPlaceSheen, m_secondPlaceSheen, m_thirdPlaceSheen, m_standardSheen;
    std::vector<engine::Ref<engine::Graphic>> m_colorableGraphics;
    Parts m_enabledIfLocal, m_enabledIfNotLocal, m_enabledIfTopThree, m_enabledIfNotTopThree;
    engine::Ref<UIButton_Base> m_button;

    std::string m_entrantId;
    int m_displayedRank = 0;
    bool m_populated = false;
    const QM::SocialPlayer* m_player = nullptr;     // only ever compared
    std::optional<std::string> m_entryDisplayName;  // waits to be shown
};
