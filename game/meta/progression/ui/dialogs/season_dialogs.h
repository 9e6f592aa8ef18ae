/*
 * Declares the view that offers season progress to bindings, and the season, wayfarer and pass
 * dialogs. The view holds no season data: it asks the provider at each reading and only listens,
 * while enabled, for the moment to refresh. Dialogs with text derive from UIDialogOf and get their
 * definition through Fill; the others derive from plain UIDialog and merely register their type.
 */
#pragma once

#include "game/core/messages/listening.h"
#include "game/meta/progression/model/seasons/season.h"
#include "game/meta/progression/model/seasons/seasons_provider.h"
#include "game/meta/progression/ui/dialogs/definitions.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/text/data_binding.h"
#include "game/ui/text/ui_text.h"

// Offers the player's way through a season to bindings: the running one, or the one before.
class SeasonProgressView : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<SeasonProgressView>& type);

    int GetHighestRankPoints() const;
    std::string CurrentLeagueName() const;
    const TieredArenaDefinition* LeagueReached() const;  // its arena, or none

    // Listening lasts from here to OnDisabled, so a disabled view isn't called when a season
    // arrives.
    void OnEnabled() override {
        m_listening.To(Messages::OnGotNewActiveSeason, this, &SeasonProgressView::OnNewSeason);
    }
    void OnDisabled() override { m_listening.Stop(); }

private:
    // The season passed along isn't needed, as the refreshed bindings ask ShownSeason again.
    void OnNewSeason(const Season* /*season*/) { RefreshBindings(); }
    const Season* ShownSeason() const;
    const SeasonEntryRecord* ShownEntry() const;
    int LeagueIndex() const;  // from 0; -1 below the leagues

    // Switches ShownSeason and ShownEntry together, so a season isn't paired with the entry of
    // another.
    bool m_displayPreviousSeason = false;
    QM::Listening m_listening;
};

// What has changed with the new season.
class UIDialog_NewSeasonTransition : public UIDialogOf<DialogDefinition_NewSeasonTransition> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_NewSeasonTransition>& type);

    // May replace the screen underneath, if that is a ladder of another season.
    void OnDismiss() override;

private:
    void Fill(const DialogDefinition_NewSeasonTransition& definition) override;

    engine::Ref<UIText> m_title, m_description;
};

// The player's first season.
class UIDialog_SeasonsFirstTimeEntry : public UIDialogOf<DialogDefinition_SeasonsFirstTimeEntry> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_SeasonsFirstTimeEntry>& type);

private:
    void Fill(const DialogDefinition_SeasonsFirstTimeEntry& definition) override;

    engine::Ref<UIText> m_title, m_description;
};

// Has no Fill, since its definition carries nothing but an optional skin, which goes to the
// definition's base.
class UIDialog_WayfarerEnd : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_WayfarerEnd>& type) {
        type.Class<UIDialog>("UIDialog_WayfarerEnd");
    }
};

class UIDialog_SeasonsInfo : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_SeasonsInfo>& type) {
        type.Class<UIDialog>("UIDialog_SeasonsInfo");
    }
};

class UIDialog_VictoryRewardsVipPassInfo : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_VictoryRewardsVipPassInfo>& type) {
        type.Class<UIDialog>("UIDialog_VictoryRewardsVipPassInfo");
    }
};
