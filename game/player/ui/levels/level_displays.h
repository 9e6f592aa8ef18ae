#pragma once

#include "engine/canvas/image.h"
#include "game/core/messages/listening.h"
#include "game/core/utilities/saturated.h"
#include "game/player/model/player_data.h"
#include "game/ui/images/mesh_effects.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/text/ui_text.h"

struct PlayerLevels;

const PlayerLevels& KnownPlayerLevels();  // none before the properties have come

// How far a card is towards its next level. At 1 it shows an arrow and changes its colour.
class CardLevelBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CardLevelBar>& type);

    void SetLevelProgress(float progress);

private:
    engine::Ref<engine::RectTransform> m_levelProgressBar;
    engine::Ref<UIVertexGradient> m_uiVertexGradient;
    engine::Gradient m_incompleteGradient, m_completeGradient;
    engine::Ref<engine::SceneObject> m_arrowObject;
};

// "3 / 10" over a fill.
class LevelProgressDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LevelProgressDisplay>& type);

    void SetProgress(int levelProgress, int levelTarget);

private:
    engine::Ref<UIText> m_progressLabel;
    engine::Ref<engine::Image> m_progressImage;
};

// Base of the views that offer a player's data to bindings.
class PlayerView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<PlayerView>& type);

    const PlayerDataPtr& Data() const { return m_playerData; }  // may be none
    void SetPlayer(PlayerDataPtr playerData);

    // Overrides call them.
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnPlayerDataRefreshed();

    bool m_showLocalPlayer = false;
    PlayerDataPtr m_playerData;
    QM::Listening m_listening;
};

// A player's level and XP.
class LevelProgressView : public PlayerView {
public:
    static void Describe(engine::TypeBuilder<LevelProgressView>& type);

    int TotalPoints() const { return Data() ? Data()->XP() : 0; }
    int CurrentLevel() const { return Data() ? Data()->Level() : 1; }
    int NextLevel() const { return QM::SaturatedSum(CurrentLevel(), 1); }
    bool IsAtMaxLevel() const;
    int PointsWithinLevel() const;
    // These are 0 at the highest level.
    int PointsForNextLevel() const;
    int TotalPointsForNextLevel() const;
    int PointsRemainingToNextLevel() const;
    float ProgressToNextLevel() const;  // 1 there
};
