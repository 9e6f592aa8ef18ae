#pragma once

#include <vector>

#include "game/frontend/cards/card_view.h"
#include "game/social/model/donations/donation_dialogs.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// The player's cards by rarity, to choose the one that he asks his guild for.
class UIDialog_CardRequestUnitPicker : public UIDialogOf<DialogDefinition_CardRequestUnitPicker> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CardRequestUnitPicker>& type);

    void OnWeekendInfoClicked() { CloseSelfIfVisible(DialogDefinition_CardRequestUnitPicker::c_showWeekendConstraint); }

    void OnUpdate() override;

private:
    void Fill(const DialogDefinition_CardRequestUnitPicker& definition) override;
    void ShowDay(bool isWeekend);
    void PopulateWithInventoryCards(bool isWeekend);
    void AddCard(const UnitDefinition& unit, engine::SceneObject& grid);

    engine::Ref<engine::SceneObject> m_contentParent;
    engine::Ref<UIText> m_headerTemplate;
    engine::Ref<engine::GridLayoutGroup> m_cardGridTemplate;
    engine::Ref<SimpleFrontEndCardView> m_cardWrapperTemplate;
    engine::Ref<UIText> m_requestLimitText;
    std::vector<engine::Ref<engine::SceneObject>> m_enableDuringWeekend, m_disableDuringWeekend;
    engine::Ref<FrontEndTimer> m_weekendEndTimer;  // may be none

    bool m_isWeekend = false;
    bool m_waitingForInventoryData = false;
};
