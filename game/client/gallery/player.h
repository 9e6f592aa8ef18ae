#pragma once

#include "game/core/messages/listening.h"
#include "game/player/ui/levels/level_displays.h"
#include "game/player/ui/stats/stat_list_display.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/screens/base_screen.h"

// Signs in as a new player, where nobody is signed in, and shows the screen below when the cards have come.
class GallerySignIn : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GallerySignIn>& type);

    void OnStarted() override { StartRoutine(SignIn()); }

private:
    engine::Routine SignIn();
};

// Pages through all cards, those that the player owns first, and offers their upgrades.
class GalleryPlayerScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryPlayerScreen>& type);

    const UnitDefinition* ShownCard() const;
    void Turn(int pages);
    void OfferUpgrade();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();

    engine::Ref<UIText> m_name, m_level, m_description, m_copiesText, m_abilityName, m_abilityDescription;
    engine::Ref<engine::Image> m_art;
    engine::Ref<CardLevelBar> m_copies;
    engine::Ref<LevelProgressDisplay> m_experience;
    engine::Ref<StyledButton> m_upgrade;
    engine::Ref<StatListDisplay> m_stats, m_abilityStats;
    engine::Ref<engine::SceneObject> m_ability;

    std::vector<std::string> m_cards;
    std::size_t m_page = 0;
    QM::Listening m_listening;
};
