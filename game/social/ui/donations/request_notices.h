#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "game/frontend/cards/card_view.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/social/ui/members/player_presence_indicator.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/display/bars/smooth_fill_bar.h"

// When epic cards can be asked for.
class UIDialog_CardRequestWeekendConstraint : public UIDialogOf<DialogDefinition_CardRequestWeekendConstraint> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CardRequestWeekendConstraint>& type);

    void OnUpdate() override;

private:
    void Fill(const DialogDefinition_CardRequestWeekendConstraint& definition) override;

    engine::Ref<FrontEndTimer> m_timer;
};

// The card that the player is about to ask for, and how many.
class UIDialog_CardRequestConfirmation : public UIDialogOf<DialogDefinition_CardRequestConfirmation> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CardRequestConfirmation>& type);

private:
    void Fill(const DialogDefinition_CardRequestConfirmation& definition) override;

    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<UIText> m_requestCountLabel;
};

// Somebody who gave cards.
class DonatorRow : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DonatorRow>& type);

    void Populate(const std::string& playerId, const std::string& fallbackDisplayName);  // for one who has left

private:
    engine::Ref<UIText> m_displayName;
    engine::Ref<engine::Image> m_guildRole;
    engine::Ref<PlayerPresenceIndicator> m_presence;
    std::vector<engine::Ref<engine::Sprite>> m_guildRoleSprites;  // by role
    engine::Ref<engine::Sprite> m_noRoleSprite;                   // may be none
};

// How a request has ended, and whom to thank.
class UIDialog_CardRequestCompletedNotice : public UIDialogOf<DialogDefinition_CardRequestCompletedNotice> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CardRequestCompletedNotice>& type);

private:
    void Fill(const DialogDefinition_CardRequestCompletedNotice& definition) override;

    engine::Ref<UIText> m_headerText;
    engine::Ref<SmoothFillBar> m_progressBar;
    engine::Ref<UIText> m_progressText;
    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<engine::SceneObject> m_donatorListParent;
    engine::Ref<DonatorRow> m_donatorRowTemplate;
};
